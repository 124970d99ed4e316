import { CapacitorHttp } from '@capacitor/core'
import { BuildInfo } from '@/config/editions'
import { Settings } from '@/config/settings'
import { compare } from '@/util/versions'
import { HotUpdateError } from '../errors'
import { dispatchDeviceEvent } from '../events'
import type { HotUpdate } from '../types'
import { checkUpdateSource } from '../updateChecks'
import { App, LiveUpdate } from './plugins'

/** The file in which an update source describes its newest screens. */
interface UpdateManifest {
  content_url: string
  /** The time when the screens were built, such as "2022.05.20-14.32.12". */
  release: string
  /** The oldest app version that can run these screens. */
  needs_app?: string
  checksum?: string
  signature?: string
}

const TIMEOUT_MS = 10_000

/**
 * Downloads run one at a time, because the app may check for updates at the start and at the sign-in simultaneously.
 * Both checks usually find the same screens.
 */
let lastDownload: Promise<unknown> = Promise.resolve()
let downloadedBundle: string | undefined

export const phoneHotUpdate: HotUpdate = {
  async confirm() {
    const { currentBundleId, previousBundleId, rollback } = await LiveUpdate.ready()
    if (currentBundleId && currentBundleId !== previousBundleId && !rollback)
      dispatchDeviceEvent('chcp_updateInstalled')
  },

  fetch(configurationAddress) {
    const result = lastDownload.then(() => load(configurationAddress))
    lastDownload = result.catch(() => undefined)
    return result
  },

  async install() {
    if (downloadedBundle) await LiveUpdate.setNextBundle({ bundleId: downloadedBundle })
  },

  restart: () => LiveUpdate.reload(),
}

async function load(configurationAddress: string): Promise<boolean> {
  const manifest = await fetchManifest(configurationAddress)
  const [{ bundleId: runningRelease }, { bundleIds: failedReleases }, { version: appVersion }] = await Promise.all([
    LiveUpdate.getCurrentBundle(),
    LiveUpdate.getBlockedBundles(),
    App.getInfo(),
  ])
  const { hotUpdateSource: source, release: packagedRelease } = Settings
  const installed = {
    source,
    screensVersion: BuildInfo.WEB_VERSION,
    runningRelease: runningRelease ?? packagedRelease,
    failedReleases,
    appVersion,
  }
  if (!shouldInstall(manifest, installed)) return false

  const { content_url, release, checksum, signature } = manifest
  const url = `${content_url}/${release}.zip`
  if (!checkUpdateSource(url)) throw new HotUpdateError(-2, `${url} is not trusted`)
  const { bundleIds } = await LiveUpdate.getDownloadedBundles()
  if (!bundleIds.includes(release)) {
    await LiveUpdate.downloadBundle({ bundleId: release, url, checksum, signature }).catch(rethrowWithCode(-3))
  }
  downloadedBundle = release
  return true
}

/**
 * Returns whether to install these screens. Screens from the app's own source must be newer than the running ones. They
 * don't count as newer if they are for an older app version, even if they were built later. Screens from another source
 * may be older. Screens that are already running, have failed on this phone or need a newer app are never installed.
 */
export function shouldInstall(
  { content_url, release, needs_app }: Pick<UpdateManifest, 'content_url' | 'release' | 'needs_app'>,
  installed: {
    source: string
    screensVersion: string
    runningRelease: string
    failedReleases: readonly string[]
    appVersion: string
  },
): boolean {
  if (release === installed.runningRelease || installed.failedReleases.includes(release)) return false
  // `compare` returns whether its first version is newer.
  if (needs_app && compare(needs_app, installed.appVersion)) return false
  if (content_url !== installed.source) return true
  return release > installed.runningRelease && !(needs_app && compare(installed.screensVersion, needs_app))
}

/** Uses the native HTTP client, because update sources may not allow cross-origin requests. */
async function fetchManifest(url: string): Promise<UpdateManifest> {
  const timeouts = { connectTimeout: TIMEOUT_MS, readTimeout: TIMEOUT_MS }
  const { status, data } = await CapacitorHttp.get({ url, ...timeouts }).catch(rethrowWithCode(-1))
  if (status !== 200) throw new HotUpdateError(-1, `${url} was answered with status ${status}`)
  const manifest = parseManifest(data)
  // The release is checked, because it becomes the name of a folder on the phone.
  if (!manifest.content_url || !/^\d{4}(\.\d\d){2}-\d\d(\.\d\d){2}$/.test(manifest.release ?? '')) {
    throw new HotUpdateError(-1, `${url} offers no screens`)
  }
  return manifest as UpdateManifest
}

/** Some servers don't declare their response as JSON, and some return an HTML page. */
function parseManifest(data: unknown): Partial<UpdateManifest> {
  try {
    return (typeof data === 'string' ? JSON.parse(data) : data) ?? {}
  } catch {
    return {}
  }
}

/** Returns an error handler that throws a `HotUpdateError` with this code. */
function rethrowWithCode(code: number) {
  return (error: Error): never => {
    throw new HotUpdateError(code, error.message)
  }
}
