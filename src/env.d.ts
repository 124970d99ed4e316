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
  readonly VITE_RELEASE?: string
  readonly VITE_UPDATE_HOSTS?: string
  readonly VITE_SERVICE_HOTLINE?: string
  readonly VITE_CONTACT_PERSON?: string
  readonly VITE_CONTACT_OFFICE?: string
  readonly VITE_SALE_ORDER_PICTURE?: string
  readonly VITE_MAKER_ADDRESS?: string
  readonly VITE_RIGHTS_NOTICE?: string
  readonly VITE_DEBUG_ACCOUNT?: string
  readonly VITE_WEB_MAP_KEY?: string
  readonly VITE_WEB_MAP_SECURITY_CODE?: string
  readonly VITE_WEB_MAP_SCRIPT?: string
  readonly VITE_WEB_MAP_VERSION?: string
  readonly VITE_REGION_CENTER?: string
  readonly VITE_REGION_PROVINCE?: string
  readonly VITE_REGION_CITY?: string
  readonly VITE_REGION_SEARCH_CITY?: string
  readonly VITE_REGION_AVOIDED_ROAD?: string
  readonly VITE_DESTINATION_NAME?: string
  readonly VITE_SPEECH_ADDRESS?: string
  readonly VITE_CHAT_ADDRESS?: string
  readonly VITE_CHAT_DEV_ADDRESS?: string
  readonly VITE_CHAT_KEY?: string
  readonly VITE_TEXT_RECOGNITION?: string
  readonly VITE_TEXT_RECOGNITION_ID?: string
  readonly VITE_TEXT_RECOGNITION_SECRET?: string
  readonly VITE_FACE_MATCH?: string
  readonly VITE_FACE_MATCH_ID?: string
  readonly VITE_FACE_MATCH_SECRET?: string
  readonly VITE_PAYMENT_API?: string
  readonly VITE_PAYMENT_APP_ID?: string
  readonly VITE_PAYMENT_SERVER_APP_ID?: string
  readonly VITE_PAYMENT_MERCHANT?: string
  readonly VITE_PAYMENT_MERCHANT_KEY?: string
  readonly VITE_PAYMENT_IP_LOOKUP?: string
  readonly VITE_PAYMENT_DEMO_PAGE?: string
  readonly VITE_PAYMENT_PICTURE?: string
  readonly VITE_IOS_STORE_PAGE?: string
  readonly VITE_IOS_STORE_PAGE_CONSTRUCTION?: string
  readonly VITE_DEBUG_LOG?: string
  readonly VITE_SIMULATED_PHONE?: string
}

/** Sources of pictures by their paths; scripts/homePictures.ts writes it. */
declare module 'virtual:home-pictures' {
  const pictures: Readonly<Record<string, string>>
  export default pictures
}
