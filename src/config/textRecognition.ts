/** The cloud service that reads photographed tickets; without an address users type them in. */
export const textRecognition = {
  address: import.meta.env.VITE_TEXT_RECOGNITION ?? '',
  clientID: import.meta.env.VITE_TEXT_RECOGNITION_ID ?? '',
  clientSecret: import.meta.env.VITE_TEXT_RECOGNITION_SECRET ?? '',
}
