import type { ServerFamily } from './settings'

export interface TagGroup {
  /** Platform code that browsers send when they request a token. */
  BROWSER_TAG: string
  /** Login code that a tenant must allow before users can sign in with this build. */
  LOGIN_PLATFORM_CODE: string
  /** Platform codes that the app sends when it loads the user's rights, separated by commas. */
  ACCESSIBLE_PLATFORMS: string
}

export const tagGroups = {
  default: {
    BROWSER_TAG: 'APP',
    LOGIN_PLATFORM_CODE: 'APP_LOGIN_NEW',
    ACCESSIBLE_PLATFORMS: 'APP,APPSTONE,BOSSAPP,APPRWB',
  },
  rwb: { BROWSER_TAG: 'APPRWB', LOGIN_PLATFORM_CODE: 'APPRWB_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'APPRWB' },
  Boss: { BROWSER_TAG: 'BOSSAPP', LOGIN_PLATFORM_CODE: 'BOSSAPP_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'BOSSAPP' },
  zel: { BROWSER_TAG: 'APPSTONE', LOGIN_PLATFORM_CODE: 'APPSTONE_LOGIN_NEW', ACCESSIBLE_PLATFORMS: 'APPSTONE' },
} satisfies Record<string, TagGroup>

export const editions = {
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

export function isEdition(name: string): name is EditionName {
  return Object.keys(editions).includes(name)
}

export function serverFamily(name: string): ServerFamily {
  return isEdition(name) ? editions[name].family : 'production'
}

/** Returns true for the editions tav, Boss, zel and rwb. The others are for testing and use separate servers. */
export function isForCustomers(name: string): boolean {
  return isEdition(name) && ['production', 'mid'].includes(editions[name].family)
}
