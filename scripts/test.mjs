import { spawn } from 'node:child_process'
import { toSpawnArguments, installChromium, installPackages } from './prepare.mjs'

installPackages()
installChromium()

// The linter takes long but uses only one core, so it keeps running during the end-to-end tests.
const linted = run('lint', 'eslint --max-warnings 0 .')
const checked = await Promise.all([
  run('format', 'prettier --check --log-level warn .'),
  run('types', 'vue-tsc --noEmit'),
  run('old phones', 'vue-tsc --noEmit -p src'),
  run('unit tests', 'vitest run --reporter dot'),
])
const isGood = checked.every(Boolean) && (await run('journeys', 'playwright test --reporter dot'))
process.exit((await linted) && isGood ? 0 : 1)

/** Runs a step and prints a summary in one line, followed by the output if it fails. Returns whether it has passed. */
async function run(name, command) {
  const title = name.padEnd(10)
  const start = Date.now()
  const said = []
  let passed = 0
  let unsteady = 0
  const child = spawn(...toSpawnArguments('npx', command.split(' '), {}))
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      said.push(text)
      passed += text.split('·').length - 1
      unsteady += text.split('±').length - 1
      if (process.stdout.isTTY && passed) process.stdout.write(`${title} ${passed}\r`)
    })
  }
  const code = await new Promise((resolve) => child.on('close', resolve))
  const seconds = Math.round((Date.now() - start) / 1000)
  const result = [
    code === 0 ? 'ok' : 'failed',
    passed ? `${passed} tests` : [],
    unsteady ? `${unsteady} at the second try` : [],
    `${seconds} s`,
  ]
  console.log(`${title} ${result.flat().join(', ')}`)
  if (code !== 0) console.log(said.join(''))
  return code === 0
}
