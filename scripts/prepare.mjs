import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Mixora needs Node.js 20.19 or later; this is ${process.version}.`)
  process.exit(1)
}

/** Runs a command and shows its output. If it fails, ends the script with the command's exit code. */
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

/** npm's list of the installed packages. */
const INSTALLED_PACKAGES = 'node_modules/.package-lock.json'

/** Installs the packages unless they already match the lock file. */
export function installPackages() {
  if (existsSync(INSTALLED_PACKAGES) && isUpToDate()) return
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel', 'error'])
  // npm reports success even if a binary couldn't be downloaded, because it counts as an optional package.
  if (spawnSync(...toSpawnArguments('npx', ['vite', '--version'], {})).status === 0) return
  rmSync(INSTALLED_PACKAGES)
  console.error('Some packages could not be downloaded. Check the connection and run the command again.')
  process.exit(1)
}

/**
 * Compares versions instead of file dates, because git changes the date of the lock file. Optional packages may be
 * missing, because they are meant for another operating system.
 */
function isUpToDate() {
  const [required, installed] = ['package-lock.json', INSTALLED_PACKAGES].map(
    (file) => JSON.parse(readFileSync(file, 'utf8')).packages,
  )
  delete required[''] // the project itself
  return Object.entries(required).every(([path, { version, optional }]) =>
    path in installed ? installed[path].version === version : optional,
  )
}

/** Installs Chromium for the end-to-end tests if there is none: with apt-get if possible, otherwise with Playwright. */
export function installChromium() {
  if (findChromium()) return
  const canUseApt = process.platform === 'linux' && process.getuid?.() === 0 && findCommand('apt-get')
  if (canUseApt) {
    run('apt-get', ['update', '-qq'])
    const availablePackage = [HEADLESS_CHROMIUM, 'chromium'].find(
      (name) => spawnSync('apt-cache', ['show', name]).status === 0,
    )
    if (availablePackage)
      run('apt-get', ['install', '-y', '-qq', availablePackage], { DEBIAN_FRONTEND: 'noninteractive' })
  }
  if (!findChromium())
    run('npx', ['playwright', 'install', '--only-shell', ...(canUseApt ? ['--with-deps'] : []), 'chromium'])
}

/** Chromium without a window. It uses a third less CPU time than the full browser. */
const HEADLESS_CHROMIUM = 'chromium-headless-shell'

/** Returns the path of the browser for the end-to-end tests. If there is none, Playwright uses its own. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = [HEADLESS_CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  return names.map(findCommand).find(Boolean)
}

/** Returns the path of a command, or undefined if it isn't installed. */
function findCommand(command) {
  const { status, stdout } = spawnSync('sh', ['-c', `command -v ${command}`], { encoding: 'utf8' })
  return status === 0 ? stdout.trim() : undefined
}
