import { installPackages, run } from './prepare.mjs'

installPackages()
run('npx', ['vite', 'build', ...process.argv.slice(2)])
