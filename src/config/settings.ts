const env = import.meta.env

/** The origins of one server family: all gateways share one unless the family says otherwise. */
export interface FamilyOrigins {
  main: string
  pqe: string
  gateway: string
}

export interface ServerOrigins {
  production: FamilyOrigins
  mid: FamilyOrigins
  /** `analysis` serves boss, learn and cube-three. */
  test: FamilyOrigins & { analysis: string; warehouse: string }
  dev: FamilyOrigins
}

export type ServerFamily = keyof ServerOrigins

const edition = env.VITE_EDITION || 'tavTest'

/** What a build takes from its environment; `.env.example` explains each value. */
export const Settings = {
  edition,
  origins: {
    production: {
      main: originOf(env.VITE_PRODUCTION_MAIN),
      pqe: originOf(env.VITE_PRODUCTION_PQE),
      gateway: originOf(env.VITE_PRODUCTION_GATEWAY),
    },
    mid: {
      main: originOf(env.VITE_MID_MAIN),
      pqe: originOf(env.VITE_MID_PQE),
      gateway: originOf(env.VITE_MID_GATEWAY),
    },
    test: {
      main: originOf(env.VITE_TEST_MAIN),
      pqe: originOf(env.VITE_TEST_PQE),
      gateway: originOf(env.VITE_TEST_GATEWAY),
      analysis: originOf(env.VITE_TEST_ANALYSIS_GATEWAY),
      warehouse: originOf(env.VITE_TEST_WAREHOUSE_GATEWAY),
    },
    dev: {
      main: originOf(env.VITE_DEV_MAIN),
      pqe: originOf(env.VITE_DEV_PQE),
      gateway: originOf(env.VITE_DEV_GATEWAY),
    },
  } satisfies ServerOrigins,
  hotUpdateSource: env.VITE_HOT_UPDATE_SOURCE ?? '',
  /** The time at which an app's screens were built, as in "2022.05.20-14.32.12"; its build sets it. */
  release: env.VITE_RELEASE ?? '',
  /** Hosts that updates may come from; an empty list admits any. */
  updateHosts: listOf(env.VITE_UPDATE_HOSTS),
  serviceHotline: env.VITE_SERVICE_HOTLINE ?? '',
  /** Whom visitors of the boss editions can turn to. */
  contact: { person: env.VITE_CONTACT_PERSON ?? '', office: env.VITE_CONTACT_OFFICE ?? '' },
  /** Stands above every order of the trading platform. */
  saleOrderPicture: env.VITE_SALE_ORDER_PICTURE || 'imgs/svg/icon_car_delivering.svg',
  /** The maker's web address and rights notice, as the About page shows them. */
  makerAddress: env.VITE_MAKER_ADDRESS ?? '',
  rightsNotice: env.VITE_RIGHTS_NOTICE ?? '',
  /** Only the editions for testing know a debug account. */
  debugAccount: ['Dev', 'Test', 'tavTest'].includes(edition) ? env.VITE_DEBUG_ACCOUNT || 'admin' : '',
  webMap: {
    key: env.VITE_WEB_MAP_KEY ?? '',
    securityCode: env.VITE_WEB_MAP_SECURITY_CODE ?? '',
    scriptAddress: env.VITE_WEB_MAP_SCRIPT ?? '',
  },
  /** Where the map begins, and what its searches are narrowed to. */
  region: {
    /** Longitude and latitude in the map's own system, as "120.2,30.2". */
    center: pointOf(env.VITE_REGION_CENTER || '120.2,30.2'),
    /** Names by which the route planner knows the region. */
    province: env.VITE_REGION_PROVINCE || '浙',
    city: env.VITE_REGION_CITY || 'zhejiang',
    /** Places and addresses are looked up in this city. */
    searchCity: env.VITE_REGION_SEARCH_CITY || '杭州',
    /** A road that is closed to trucks. */
    avoidedRoad: env.VITE_REGION_AVOIDED_ROAD || '德胜快速路',
  },
  /** What a navigation app calls the destination. */
  destinationName: env.VITE_DESTINATION_NAME || '工地',
  speechAddress: env.VITE_SPEECH_ADDRESS ?? '',
  chat: {
    address: env.VITE_CHAT_ADDRESS ?? '',
    devAddress: env.VITE_CHAT_DEV_ADDRESS ?? '',
    key: env.VITE_CHAT_KEY ?? '',
  },
  /** The test merchant of the payment page; `.env.example` says what his key is for. */
  payment: {
    apiAddress: env.VITE_PAYMENT_API ?? '',
    appid: env.VITE_PAYMENT_APP_ID ?? '',
    appServerNumber: env.VITE_PAYMENT_SERVER_APP_ID ?? '',
    mch_id: env.VITE_PAYMENT_MERCHANT ?? '',
    mch_key: env.VITE_PAYMENT_MERCHANT_KEY ?? '',
    /** Answers with the public address of who asks. */
    ownAddressLookup: env.VITE_PAYMENT_IP_LOOKUP ?? '',
    demoPage: env.VITE_PAYMENT_DEMO_PAGE ?? '',
    picture: env.VITE_PAYMENT_PICTURE ?? '',
  },
  /** The cloud service that reads tickets; without an address they are filled in by hand. */
  textRecognition: {
    address: env.VITE_TEXT_RECOGNITION ?? '',
    clientID: env.VITE_TEXT_RECOGNITION_ID ?? '',
    clientSecret: env.VITE_TEXT_RECOGNITION_SECRET ?? '',
  },
  /** The cloud service that compares faces. */
  faceMatch: {
    address: env.VITE_FACE_MATCH ?? '',
    clientID: env.VITE_FACE_MATCH_ID ?? '',
    clientSecret: env.VITE_FACE_MATCH_SECRET ?? '',
  },
  iosStorePages: {
    main: env.VITE_IOS_STORE_PAGE ?? '',
    construction: env.VITE_IOS_STORE_PAGE_CONSTRUCTION ?? '',
  },
  debugLog: env.VITE_DEBUG_LOG !== 'off',
} as const

/** Without a setting, the servers are reached where the page itself came from. */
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
