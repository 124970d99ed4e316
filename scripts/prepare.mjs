import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Mixora needs Node.js 20.19 or later; this is ${process.version}.`)
  process.exit(1)
}

/** Runs a command and shows its output; a failure ends the script with the command's own exit code. */
export function run(command, args, env = {}) {
  const options = { stdio: 'inherit', env: { ...process.env, ...env } }
  const { status, error } = spawnSync(...asStarted(command, args, options))
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** On Windows `npm` and `npx` are scripts: only a shell can start them, and it takes the command as one text. */
export function asStarted(command, args, options) {
  if (process.platform !== 'win32') return [command, args, options]
  return [[command, ...args].join(' '), { ...options, shell: true }]
}

/** What npm has installed. */
const INSTALLED = 'node_modules/.package-lock.json'

/** Installs the packages unless they are those of the lock file. */
export function preparePackages() {
  if (existsSync(INSTALLED) && isUpToDate()) return
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel', 'error'])
  // To npm, a program whose download was cut off is merely an optional package: it reports success.
  if (spawnSync(...asStarted('npx', ['vite', '--version'], {})).status === 0) return
  rmSync(INSTALLED)
  console.error('Some packages did not arrive. Check the connection and start again.')
  process.exit(1)
}

/** Compares versions, because git dates the lock file anew. Optional packages are for other systems when they are missing. */
function isUpToDate() {
  const [wanted, found] = ['package-lock.json', INSTALLED].map(
    (lock) => JSON.parse(readFileSync(lock, 'utf8')).packages,
  )
  delete wanted[''] // the project itself
  return Object.entries(wanted).every(([path, { version, optional }]) =>
    path in found ? found[path].version === version : optional,
  )
}

/** Installs a Chromium for the journeys if there is none: the system's own where that is allowed, or else Playwright's. */
export function prepareChromium() {
  if (findChromium()) return
  const mayInstall = process.platform === 'linux' && process.getuid?.() === 0 && has('apt-get')
  if (mayInstall) {
    run('apt-get', ['update', '-qq'])
    const name = [WINDOWLESS, 'chromium'].find((offered) => spawnSync('apt-cache', ['show', offered]).status === 0)
    if (name) run('apt-get', ['install', '-y', '-qq', name], { DEBIAN_FRONTEND: 'noninteractive' })
  }
  if (!findChromium())
    run('npx', ['playwright', 'install', '--only-shell', ...(mayInstall ? ['--with-deps'] : []), 'chromium'])
}

/** Needs a third less of the processor than the whole browser. */
const WINDOWLESS = 'chromium-headless-shell'

/** The system's browser for the journeys. Without one, Playwright takes its own. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = [WINDOWLESS, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  return names.map(has).find(Boolean)
}

function has(command) {
  const { status, stdout } = spawnSync('sh', ['-c', `command -v ${command}`], { encoding: 'utf8' })
  return status === 0 ? stdout.trim() : undefined
}
