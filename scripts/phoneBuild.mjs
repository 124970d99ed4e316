import { installPackages, run } from './prepare.mjs'

process.on('uncaughtException', ({ message }) => stop(message))

/**
 * Prepares a build of the apps or of a hot update. Returns the settings, the release's name, whether the build is for
 * customers, and the functions of hotUpdate.ts.
 */
export async function preparePhoneBuild() {
  installPackages()
  const { loadEnv, runnerImport } = await import('vite')
  const load = async (file) => (await runnerImport(file, { configFile: false })).module
  const settings = loadEnv('production', process.cwd(), ['VITE_', 'APP_'])
  const { findServerProblem } = await load('./scripts/serverSettings.ts')
  const hotUpdate = await load('./scripts/hotUpdate.ts')
  const { isForCustomers } = await load('./src/config/editionTable.ts')
  const problem = findServerProblem(settings)
  if (problem) stop(problem)
  return {
    settings,
    release: hotUpdate.formatRelease(new Date()),
    forCustomers: isForCustomers(settings.VITE_EDITION),
    ...hotUpdate,
  }
}

/** Builds the app for phones into `dist`, with the release's name and without the simulated phone. */
export function buildWebBundle(release) {
  run('npx', ['vite', 'build'], { NODE_ENV: 'production', VITE_RELEASE: release, VITE_SIMULATED_PHONE: '' })
}

/** Prints the message and ends the script with an error. */
export function stop(message) {
  console.error(message)
  process.exit(1)
}
