import { spawn } from 'node:child_process'
import { asStarted, prepareChromium, preparePackages } from './prepare.mjs'

preparePackages()
prepareChromium()

// Most of these keep one core busy, so the unit tests use the others meanwhile.
await take(
  ['format', 'prettier --check --log-level warn .'],
  ['lint', 'eslint --max-warnings 0 .'],
  ['types', 'vue-tsc --noEmit'],
  ['old phones', 'vue-tsc --noEmit -p src'],
  ['unit tests', 'vitest run --reporter dot'],
)
await take(['journeys', 'playwright test --reporter dot'])

/** Runs steps side by side, and ends the script when one of them fails. */
async function take(...steps) {
  const codes = await Promise.all(steps.map(([title, command]) => run(title.padEnd(10), command.split(' '))))
  if (codes.some((code) => code !== 0)) process.exit(1)
}

/** Prints one line with the number of passed tests, and a command's output only when it fails. */
async function run(title, command) {
  const start = Date.now()
  const said = []
  let passed = 0
  let unsteady = 0
  const child = spawn(...asStarted('npx', command, {}))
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
  return code
}
