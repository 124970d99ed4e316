/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly VITE_EDITION?: string
  readonly VITE_PRODUCTION_MAIN?: string
  readonly VITE_PRODUCTION_PQE?: string
  readonly VITE_PRODUCTION_GATEWAY?: string
  readonly VITE_MID_MAIN?: string
  readonly VITE_MID_PQE?: string
  readonly VITE_MID_GATEWAY?: string
  readonly VITE_TEST_MAIN?: string
  readonly VITE_TEST_PQE?: string
  readonly VITE_TEST_GATEWAY?: string
  readonly VITE_TEST_ANALYSIS_GATEWAY?: string
  readonly VITE_TEST_WAREHOUSE_GATEWAY?: string
  readonly VITE_DEV_MAIN?: string
  readonly VITE_DEV_PQE?: string
  readonly VITE_DEV_GATEWAY?: string
  readonly VITE_HOT_UPDATE_SOURCE?: string
  readonly VITE_UPDATE_HOSTS?: string
  readonly VITE_SERVICE_HOTLINE?: string
  readonly VITE_DEBUG_ACCOUNT?: string
  readonly VITE_WEB_MAP_KEY?: string
  readonly VITE_WEB_MAP_SECURITY_CODE?: string
  readonly VITE_WEB_MAP_SCRIPT?: string
  readonly VITE_SPEECH_ADDRESS?: string
  readonly VITE_CHAT_ADDRESS?: string
  readonly VITE_CHAT_DEV_ADDRESS?: string
  readonly VITE_CHAT_KEY?: string
  readonly VITE_IOS_STORE_PAGE?: string
  readonly VITE_IOS_STORE_PAGE_CONSTRUCTION?: string
  readonly VITE_DEBUG_LOG?: string
  readonly VITE_SIMULATED_PHONE?: string
}
