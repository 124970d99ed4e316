/** The origins of one server family; `gateway` serves all gateways that have no origin of their own. */
export interface FamilyOrigins {
  main: string
  pqe: string
  gateway: string
}

/** The origins of each server family. `editionTable.ts` defines which edition uses which family. */
export interface ServerOrigins {
  production: FamilyOrigins
  mid: FamilyOrigins
  /** `analysis` is the origin of the gateways boss, learn and cube-three. */
  test: FamilyOrigins & { analysis: string; warehouse: string }
  dev: FamilyOrigins
}

export type ServerFamily = keyof ServerOrigins

/**
 * Build settings from environment variables. `.env.example` explains all except `VITE_RELEASE`, which
 * `scripts/phoneBuild.mjs` sets.
 */
export const Settings = {
  edition: import.meta.env.VITE_EDITION || 'tavTest',
  origins: {
    production: {
      main: originOf(import.meta.env.VITE_PRODUCTION_MAIN),
      pqe: originOf(import.meta.env.VITE_PRODUCTION_PQE),
      gateway: originOf(import.meta.env.VITE_PRODUCTION_GATEWAY),
    },
    mid: {
      main: originOf(import.meta.env.VITE_MID_MAIN),
      pqe: originOf(import.meta.env.VITE_MID_PQE),
      gateway: originOf(import.meta.env.VITE_MID_GATEWAY),
    },
    test: {
      main: originOf(import.meta.env.VITE_TEST_MAIN),
      pqe: originOf(import.meta.env.VITE_TEST_PQE),
      gateway: originOf(import.meta.env.VITE_TEST_GATEWAY),
      analysis: originOf(import.meta.env.VITE_TEST_ANALYSIS_GATEWAY),
      warehouse: originOf(import.meta.env.VITE_TEST_WAREHOUSE_GATEWAY),
    },
    dev: {
      main: originOf(import.meta.env.VITE_DEV_MAIN),
      pqe: originOf(import.meta.env.VITE_DEV_PQE),
      gateway: originOf(import.meta.env.VITE_DEV_GATEWAY),
    },
  } satisfies ServerOrigins,
  hotUpdateSource: import.meta.env.VITE_HOT_UPDATE_SOURCE ?? '',
  /** Build time of the screens, such as "2022.05.20-14.32.12". Only set in builds for the installed apps. */
  release: import.meta.env.VITE_RELEASE ?? '',
  /** Hosts from which updates may be loaded. An empty list allows any host. */
  updateHosts: listOf(import.meta.env.VITE_UPDATE_HOSTS),
  serviceHotline: import.meta.env.VITE_SERVICE_HOTLINE ?? '',
  /** Shown to visitors of the boss editions. */
  contact: { person: import.meta.env.VITE_CONTACT_PERSON ?? '', office: import.meta.env.VITE_CONTACT_OFFICE ?? '' },
  /** Picture at the top of each sales order's page. */
  saleOrderPicture: import.meta.env.VITE_SALE_ORDER_PICTURE || 'imgs/svg/icon_car_delivering.svg',
  /** Website of the app's manufacturer, and the copyright notice on the About page. */
  makerAddress: import.meta.env.VITE_MAKER_ADDRESS ?? '',
  rightsNotice: import.meta.env.VITE_RIGHTS_NOTICE ?? '',
  /** Account with which developers can sign in as another user, in developer builds only (`isDeveloperBuild`). */
  debugAccount: import.meta.env.VITE_DEBUG_ACCOUNT || 'admin',
  webMap: {
    key: import.meta.env.VITE_WEB_MAP_KEY ?? '',
    securityCode: import.meta.env.VITE_WEB_MAP_SECURITY_CODE ?? '',
    scriptAddress: import.meta.env.VITE_WEB_MAP_SCRIPT || 'https://webapi.amap.com',
    version: import.meta.env.VITE_WEB_MAP_VERSION || '1.4.10',
  },
  /** Center of maps if the plant's position is unknown, and the region that their searches are limited to. */
  region: {
    /** Longitude and latitude in the map's coordinate system, such as "120.2,30.2". */
    center: pointOf(import.meta.env.VITE_REGION_CENTER || '120.2,30.2'),
    /** Names of the region, as the route planner expects them. */
    province: import.meta.env.VITE_REGION_PROVINCE || '浙',
    city: import.meta.env.VITE_REGION_CITY || 'zhejiang',
    /** Places and addresses are searched in this city. */
    searchCity: import.meta.env.VITE_REGION_SEARCH_CITY || '杭州',
    /** A road that is closed to trucks. */
    avoidedRoad: import.meta.env.VITE_REGION_AVOIDED_ROAD || '德胜快速路',
  },
  /** Name of the destination if AMap navigates from the phone's position. Other routes have fixed names. */
  destinationName: import.meta.env.VITE_DESTINATION_NAME || '工地',
  speechAddress: import.meta.env.VITE_SPEECH_ADDRESS ?? '',
  chat: {
    address: import.meta.env.VITE_CHAT_ADDRESS ?? '',
    devAddress: import.meta.env.VITE_CHAT_DEV_ADDRESS ?? '',
    key: import.meta.env.VITE_CHAT_KEY ?? '',
  },
  iosStorePages: {
    main: import.meta.env.VITE_IOS_STORE_PAGE ?? '',
    construction: import.meta.env.VITE_IOS_STORE_PAGE_CONSTRUCTION ?? '',
  },
  debugLog: import.meta.env.VITE_DEBUG_LOG !== 'off',
} as const

/** Returns the configured origin. The default is the server that the page was loaded from. */
function originOf(setting: string | undefined): string {
  return setting?.replace(/\/+$/, '') || globalThis.location?.origin || ''
}

function pointOf(setting: string): [longitude: number, latitude: number] {
  const [longitude, latitude] = listOf(setting).map(Number)
  return [longitude ?? NaN, latitude ?? NaN]
}

function listOf(setting = ''): string[] {
  return setting
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean)
}
