import { Settings, type ServerFamily } from './settings'

/** Fixed when the build is made. */
export const BuildInfo = {
  EDITION_NAME: Settings.edition,
  CHCP_CONTENT_URL: Settings.hotUpdateSource,
  WEB_VERSION: '0.1.17.638',
} as const

interface TagGroup {
  /** The platform that the desktop browser names when it asks for a token. */
  BROWSER_TAG: string
  /** What a tenant must admit for this build to sign in under it. */
  LOGIN_PLATFORM_CODE: string
  ACCESSIBLE_PLATFORMS: string
}

const tagGroups = {
  default: {
    BROWSER_TAG: 'APP',
    LOGIN_PLATFORM_CODE: 'APP_LOGIN_NEW',
    ACCESSIBLE_PLATFORMS: 'APP,APPSTONE,BOSSAPP,APPRWB',
  },
  rwb: { BROWSER_TAG: 'APPRWB', LOGIN_PLATFORM_CODE: 'APPRWB_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'APPRWB' },
  Boss: { BROWSER_TAG: 'BOSSAPP', LOGIN_PLATFORM_CODE: 'BOSSAPP_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'BOSSAPP' },
  zel: { BROWSER_TAG: 'APPSTONE', LOGIN_PLATFORM_CODE: 'APPSTONE_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'APPSTONE' },
} satisfies Record<string, TagGroup>

const editions = {
  rwb: { flag: 'isRwb', tags: 'rwb', family: 'production' },
  rwbTest: { flag: 'isRwbTest', tags: 'rwb', family: 'test' },
  Boss: { flag: 'isBoss', tags: 'Boss', family: 'mid' },
  BossTest: { flag: 'isBossTest', tags: 'Boss', family: 'test' },
  zel: { flag: 'isZel', tags: 'zel', family: 'mid' },
  zelTest: { flag: 'isZelTest', tags: 'zel', family: 'test' },
  tav: { flag: 'isTav', tags: 'default', family: 'mid' },
  tavTest: { flag: 'isTavTest', tags: 'default', family: 'test' },
  Dev: { flag: 'isDev', tags: 'default', family: 'dev' },
  Test: { flag: 'isTest', tags: 'default', family: 'test' },
} as const satisfies Record<string, { flag: string; tags: keyof typeof tagGroups; family: ServerFamily }>

export type EditionName = keyof typeof editions
type EditionFlag = (typeof editions)[EditionName]['flag']
/** An edition and its test build belong together; the plain editions are the "default" group. */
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

export function serverFamily(name: string): ServerFamily {
  return isEdition(name) ? editions[name].family : 'production'
}

/** The platform that a token request names. */
export function getTenantPlatformTAG(platform: string | null): string {
  return platform === 'browser' ? EditionFlags.BROWSER_TAG : 'APP'
}

/** Whether a tenant's comma-separated list of login codes admits this edition. */
export function admitsEdition(appAccessablePlatform: string | null | undefined): boolean {
  return (appAccessablePlatform ?? '').split(',').includes(EditionFlags.LOGIN_PLATFORM_CODE)
}

function isEdition(name: string): name is EditionName {
  return Object.keys(editions).includes(name)
}
