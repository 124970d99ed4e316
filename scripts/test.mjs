import { prepareChromium, preparePackages, run } from './prepare.mjs'

preparePackages()
const CHROMIUM = prepareChromium()

run('npx', ['prettier', '--check', '--log-level', 'warn', '.'])
run('npx', ['eslint', '--max-warnings', '0', '.'])
run('npx', ['vue-tsc', '--noEmit'])
run('npx', ['vitest', 'run'])
run('npx', ['vite', 'build'])
run('npx', ['playwright', 'test'], { CHROMIUM })
