/* Services that only developers use. Builds for customers and for the web don't contain their secrets. */

/** The test merchant of the payment page. `.env.example` explains the key. */
export const paymentMerchant = {
  apiAddress: import.meta.env.VITE_PAYMENT_API ?? '',
  appid: import.meta.env.VITE_PAYMENT_APP_ID ?? '',
  appServerNumber: import.meta.env.VITE_PAYMENT_SERVER_APP_ID ?? '',
  mch_id: import.meta.env.VITE_PAYMENT_MERCHANT ?? '',
  mch_key: import.meta.env.VITE_PAYMENT_MERCHANT_KEY ?? '',
  /** URL that returns the caller's public IP address. */
  ipLookupUrl: import.meta.env.VITE_PAYMENT_IP_LOOKUP ?? '',
  demoPage: import.meta.env.VITE_PAYMENT_DEMO_PAGE ?? '',
  picture: import.meta.env.VITE_PAYMENT_PICTURE ?? '',
}

/** The cloud service that compares faces. */
export const faceMatch = {
  address: import.meta.env.VITE_FACE_MATCH ?? '',
  clientID: import.meta.env.VITE_FACE_MATCH_ID ?? '',
  clientSecret: import.meta.env.VITE_FACE_MATCH_SECRET ?? '',
}
