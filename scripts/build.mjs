import { preparePackages, run } from './prepare.mjs'

preparePackages()
run('npx', ['vite', 'build', ...process.argv.slice(2)])
