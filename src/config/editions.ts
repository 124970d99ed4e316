import { build, version } from '../../package.json'
import { editions, isEdition, tagGroups, type EditionName, type TagGroup } from './editionTable'
import { Settings } from './settings'

export type { EditionName }

/** Values that are fixed at build time. */
export const BuildInfo = {
  EDITION_NAME: Settings.edition,
  CHCP_CONTENT_URL: Settings.hotUpdateSource,
  WEB_VERSION: `${version}.${build}`,
} as const

type EditionFlag = (typeof editions)[EditionName]['flag']
/** An edition and its test build share a group; editions without a group of their own are in "default". */
type EditionGroup = keyof typeof tagGroups
export type EditionValues = Readonly<Record<EditionFlag, boolean> & TagGroup & { group: EditionGroup }>

/**
 * Flags of this build's edition. Read them when needed, not when a module loads, because tests switch the edition. The
 * tables in `roles/` are an exception: they are built once. To test them, call `bottomNavButtonsOf`, `homeTilesOf` or
 * `roleGroupsOf`.
 */
export const EditionFlags: EditionValues = editionFlags(BuildInfo.EDITION_NAME)

/** Returns the flags and tags of an edition. An unknown name sets no flag and gets the default tags. */
export function editionFlags(name: string): EditionValues {
  const flags = Object.fromEntries(Object.entries(editions).map(([edition, { flag }]) => [flag, edition === name]))
  const group = isEdition(name) ? editions[name].tags : 'default'
  return { ...(flags as Record<EditionFlag, boolean>), ...tagGroups[group], group }
}

/** Returns true if this build is for testing by developers. */
export function isDeveloperBuild(): boolean {
  return EditionFlags.isTest || EditionFlags.isDev || EditionFlags.isTavTest
}

/** Only these editions have a chat server. */
export function hasChat(): boolean {
  return EditionFlags.isTest || EditionFlags.isDev
}

/** Returns the platform code for token requests. */
export function getTenantPlatformTAG(platform: string | null): string {
  return platform === 'browser' ? EditionFlags.BROWSER_TAG : 'APP'
}

/** Returns true if a tenant's comma-separated list of login codes contains the code of this edition. */
export function admitsEdition(appAccessablePlatform: string | null | undefined): boolean {
  return (appAccessablePlatform ?? '').split(',').includes(EditionFlags.LOGIN_PLATFORM_CODE)
}
