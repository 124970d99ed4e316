import { preparePackages, run } from './prepare.mjs'

process.on('uncaughtException', ({ message }) => stop(message))

/** Prepares what apps and new screens both need: the settings, the tools that work on them and the release's name. */
export async function preparePhoneBuild() {
  preparePackages()
  const { loadEnv, runnerImport } = await import('vite')
  const load = async (file) => (await runnerImport(file, { configFile: false })).module
  const settings = loadEnv('production', process.cwd(), ['VITE_', 'APP_'])
  const { faultOfServers } = await load('./scripts/appServers.ts')
  const tools = await load('./scripts/screenBundle.ts')
  const { isForCustomers } = await load('./src/config/editionTable.ts')
  const fault = faultOfServers(settings)
  if (fault) stop(fault)
  return {
    settings,
    release: tools.releaseOf(new Date()),
    forCustomers: isForCustomers(settings.VITE_EDITION),
    ...tools,
  }
}

/** Builds the client for phones into `dist`, with its release time and without the simulated phone. */
export function buildScreens(release) {
  run('npx', ['vite', 'build'], { NODE_ENV: 'production', VITE_RELEASE: release, VITE_SIMULATED_PHONE: '' })
}

export function stop(reason) {
  console.error(reason)
  process.exit(1)
}
