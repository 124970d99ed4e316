import { spawn } from 'node:child_process'
import { installChromium, installPackages, toSpawnArguments } from './prepare.mjs'

installPackages()
installChromium()

// The linter takes long but uses only one core, so it continues during the end-to-end tests.
const lint = run('lint', 'eslint --max-warnings 0 .')
const checks = await Promise.all([
  run('format', 'prettier --check --log-level warn .'),
  run('types', 'vue-tsc --noEmit'),
  run('old phones', 'vue-tsc --noEmit -p src'),
  run('unit tests', 'vitest run --reporter dot'),
])
const hasPassed = checks.every(Boolean) && (await run('e2e tests', 'playwright test --reporter dot'))
process.exit((await lint) && hasPassed ? 0 : 1)

/** Runs a check and prints a summary in one line, followed by its output if it fails. Resolves to true if it passes. */
async function run(name, command) {
  const title = name.padEnd(10)
  const start = Date.now()
  const output = []
  // The reporters print "·" for each test that has passed, and "±" if it has passed only at the second attempt.
  let passed = 0
  let flaky = 0
  const child = spawn(...toSpawnArguments('npx', command.split(' '), {}))
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      output.push(text)
      passed += text.split('·').length - 1
      flaky += text.split('±').length - 1
      if (process.stdout.isTTY && passed) process.stdout.write(`${title} ${passed}\r`)
    })
  }
  const code = await new Promise((resolve) => child.on('close', resolve))
  const seconds = Math.round((Date.now() - start) / 1000)
  const summary = [
    code === 0 ? 'ok' : 'failed',
    passed ? `${passed} tests` : [],
    flaky ? `${flaky} only at the second attempt` : [],
    `${seconds} s`,
  ]
  console.log(`${title} ${summary.flat().join(', ')}`)
  if (code !== 0) console.log(output.join(''))
  return code === 0
}
