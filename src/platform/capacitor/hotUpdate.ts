import { CapacitorHttp } from '@capacitor/core'
import { BuildInfo } from '@/config/editions'
import { Settings } from '@/config/settings'
import { compare } from '@/util/versions'
import { HotUpdateError } from '../errors'
import { dispatchDeviceEvent } from '../events'
import type { HotUpdate } from '../types'
import { checkUpdateSource } from '../updateChecks'
import { App, LiveUpdate } from './plugins'

/** A source's description of the screens that it offers. */
interface UpdateManifest {
  content_url: string
  /** When the screens were built, as in "2022.05.20-14.32.12". */
  release: string
  /** The oldest app that these screens run in. */
  needs_app?: string
  checksum?: string
  signature?: string
}

const TIMEOUT = 10_000

/** Loads run one at a time: the start and the sign-in ask at once, mostly for the same screens. */
let last: Promise<unknown> = Promise.resolve()
let loaded: string | undefined

export const phoneHotUpdate: HotUpdate = {
  async confirm() {
    const { currentBundleId, previousBundleId, rollback } = await LiveUpdate.ready()
    if (currentBundleId && currentBundleId !== previousBundleId && !rollback)
      dispatchDeviceEvent('chcp_updateInstalled')
  },

  fetch(configurationAddress) {
    const found = last.then(() => load(configurationAddress))
    last = found.catch(() => undefined)
    return found
  },

  async install() {
    if (loaded) await LiveUpdate.setNextBundle({ bundleId: loaded })
  },

  restart: () => LiveUpdate.reload(),
}

async function load(configurationAddress: string): Promise<boolean> {
  const offer = await fetchManifest(configurationAddress)
  const [{ bundleId: running }, { bundleIds: failed }, { version: app }] = await Promise.all([
    LiveUpdate.getCurrentBundle(),
    LiveUpdate.getBlockedBundles(),
    App.getInfo(),
  ])
  const { hotUpdateSource: source, release: packed } = Settings
  const mine = { source, version: BuildInfo.WEB_VERSION, running: running ?? packed, failed, app }
  if (!isNewerUpdate(offer, mine)) return false

  const { content_url, release, checksum, signature } = offer
  const url = `${content_url}/${release}.zip`
  if (!checkUpdateSource(url)) throw new HotUpdateError(-2, `${url} is not trusted`)
  const { bundleIds } = await LiveUpdate.getDownloadedBundles()
  if (!bundleIds.includes(release)) {
    await LiveUpdate.downloadBundle({ bundleId: release, url, checksum, signature }).catch(rethrowWithCode(-3))
  }
  loaded = release
  return true
}

/**
 * Screens of another source are always news, those of our own source only when they are newer: a later mend of an older
 * version is not. Screens that failed on this phone or need a newer app never are.
 */
export function isNewerUpdate(
  { content_url, release, needs_app }: Pick<UpdateManifest, 'content_url' | 'release' | 'needs_app'>,
  mine: { source: string; version: string; running: string; failed: readonly string[]; app: string },
): boolean {
  if (release === mine.running || mine.failed.includes(release)) return false
  if (needs_app && compare(needs_app, mine.app)) return false
  if (content_url !== mine.source) return true
  return release > mine.running && !(needs_app && compare(mine.version, needs_app))
}

/** The shell asks, because sources need not admit pages of other origins. */
async function fetchManifest(url: string): Promise<UpdateManifest> {
  const timeouts = { connectTimeout: TIMEOUT, readTimeout: TIMEOUT }
  const { status, data } = await CapacitorHttp.get({ url, ...timeouts }).catch(rethrowWithCode(-1))
  if (status !== 200) throw new HotUpdateError(-1, `${url} was answered with status ${status}`)
  const offer = recordOf(data)
  // The release becomes the name of a folder on the phone.
  if (!offer.content_url || !/^\d{4}(\.\d\d){2}-\d\d(\.\d\d){2}$/.test(offer.release ?? '')) {
    throw new HotUpdateError(-1, `${url} offers no screens`)
  }
  return offer as UpdateManifest
}

/** Some servers do not declare their answer as JSON, and some answer with a page of their own. */
function recordOf(data: unknown): Partial<UpdateManifest> {
  try {
    return (typeof data === 'string' ? JSON.parse(data) : data) ?? {}
  } catch {
    return {}
  }
}

function rethrowWithCode(code: number) {
  return (error: Error): never => {
    throw new HotUpdateError(code, error.message)
  }
}
