import { spawn } from 'node:child_process'
import { asStarted, prepareChromium, preparePackages } from './prepare.mjs'

preparePackages()
const CHROMIUM = prepareChromium()

const steps = [
  ['format', 'prettier --check --log-level warn .'],
  ['lint', 'eslint --max-warnings 0 .'],
  ['types', 'vue-tsc --noEmit'],
  ['old phones', 'vue-tsc --noEmit -p src'],
  ['unit tests', 'vitest run --reporter dot'],
  // Has its own settings and folder, so that a release stays untouched.
  ['build', 'vite build --mode test --outDir .cache/build'],
  ['journeys', 'playwright test --reporter dot'],
]
for (const [title, command] of steps) await take(title.padEnd(10), command.split(' '))

/** Prints one line per step with the number of passed tests, and a command's output only when it fails. */
async function take(title, command) {
  const start = Date.now()
  const said = []
  let passed = 0
  let unsteady = 0
  const { isTTY } = process.stdout
  const show = (text) => process.stdout.write(isTTY ? `\r${title} ${text}` : ` ${text}`)
  process.stdout.write(title)
  const child = spawn(...asStarted('npx', command, { env: { ...process.env, CHROMIUM } }))
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      said.push(text)
      passed += text.split('·').length - 1
      unsteady += text.split('±').length - 1
      if (isTTY && passed) show(passed)
    })
  }
  const code = await new Promise((resolve) => child.on('close', resolve))
  const seconds = Math.round((Date.now() - start) / 1000)
  show(
    [
      code === 0 ? 'ok' : 'failed',
      passed ? `${passed} tests` : [],
      unsteady ? `${unsteady} at the second try` : [],
      `${seconds} s\n`,
    ]
      .flat()
      .join(', '),
  )
  if (code === 0) return
  console.log(said.join(''))
  process.exit(code ?? 1)
}
