/**
 * The cloud service that reads photographed tickets. Without an address, users enter the data manually, except on
 * iPhones, which read the tickets themselves. Builds for the web don't contain these settings.
 */
export const textRecognition = {
  address: import.meta.env.VITE_TEXT_RECOGNITION ?? '',
  clientID: import.meta.env.VITE_TEXT_RECOGNITION_ID ?? '',
  clientSecret: import.meta.env.VITE_TEXT_RECOGNITION_SECRET ?? '',
}
