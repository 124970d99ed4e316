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
  const { status, error } = spawnSync(...toSpawnArguments(command, args, options))
  if (error) console.error(error.message)
  if (status !== 0) process.exit(status ?? 1)
}

/** On Windows, `npm` and `npx` are scripts. Only a shell can start them, and it expects the command as one string. */
export function toSpawnArguments(command, args, options) {
  if (process.platform !== 'win32') return [command, args, options]
  return [[command, ...args].join(' '), { ...options, shell: true }]
}

/** npm's own list of the installed packages. */
const INSTALLED = 'node_modules/.package-lock.json'

/** Installs the packages unless they already match the lock file. */
export function installPackages() {
  if (existsSync(INSTALLED) && isUpToDate()) return
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel', 'error'])
  // npm reports success even if a binary couldn't be downloaded, because it counts as an optional package.
  if (spawnSync(...toSpawnArguments('npx', ['vite', '--version'], {})).status === 0) return
  rmSync(INSTALLED)
  console.error('Some packages did not arrive. Check the connection and start again.')
  process.exit(1)
}

/**
 * Compares versions instead of file dates, because git changes the date of the lock file. A missing optional package is
 * meant for another system.
 */
function isUpToDate() {
  const [wanted, found] = ['package-lock.json', INSTALLED].map(
    (lock) => JSON.parse(readFileSync(lock, 'utf8')).packages,
  )
  delete wanted[''] // the project itself
  return Object.entries(wanted).every(([path, { version, optional }]) =>
    path in found ? found[path].version === version : optional,
  )
}

/** Installs Chromium for the end-to-end tests if there is none: with apt-get if possible, otherwise with Playwright. */
export function installChromium() {
  if (findChromium()) return
  const mayInstall = process.platform === 'linux' && process.getuid?.() === 0 && has('apt-get')
  if (mayInstall) {
    run('apt-get', ['update', '-qq'])
    const name = [HEADLESS_CHROMIUM, 'chromium'].find(
      (offered) => spawnSync('apt-cache', ['show', offered]).status === 0,
    )
    if (name) run('apt-get', ['install', '-y', '-qq', name], { DEBIAN_FRONTEND: 'noninteractive' })
  }
  if (!findChromium())
    run('npx', ['playwright', 'install', '--only-shell', ...(mayInstall ? ['--with-deps'] : []), 'chromium'])
}

/** Uses a third less CPU time than the full browser. */
const HEADLESS_CHROMIUM = 'chromium-headless-shell'

/** Returns the path of the system's browser for the end-to-end tests. Without one, Playwright uses its own. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = [HEADLESS_CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  return names.map(has).find(Boolean)
}

function has(command) {
  const { status, stdout } = spawnSync('sh', ['-c', `command -v ${command}`], { encoding: 'utf8' })
  return status === 0 ? stdout.trim() : undefined
}
