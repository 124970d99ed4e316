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

/** This build's edition. Read it when it is needed, not at load: tests switch the edition. */
export const EditionFlags: EditionValues = editionFlags(BuildInfo.EDITION_NAME)

/** An unknown name sets no flag and takes the default tags. */
export function editionFlags(name: string): EditionValues {
  const flags = Object.fromEntries(Object.entries(editions).map(([edition, { flag }]) => [flag, edition === name]))
  const group = isEdition(name) ? editions[name].tags : 'default'
  return { ...(flags as Record<EditionFlag, boolean>), ...tagGroups[group], group }
}

/** Whether this build is for the developers' own trials. */
export function isForTrials(): boolean {
  return EditionFlags.isTest || EditionFlags.isDev || EditionFlags.isTavTest
}

/** Only these editions have a chat server. */
export function hasChat(): boolean {
  return EditionFlags.isTest || EditionFlags.isDev
}

/** The platform code that a token request carries. */
export function getTenantPlatformTAG(platform: string | null): string {
  return platform === 'browser' ? EditionFlags.BROWSER_TAG : 'APP'
}

/** Whether a tenant's comma-separated list of login codes admits this edition. */
export function admitsEdition(appAccessablePlatform: string | null | undefined): boolean {
  return (appAccessablePlatform ?? '').split(',').includes(EditionFlags.LOGIN_PLATFORM_CODE)
}
