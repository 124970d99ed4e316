/** The cloud service that reads tickets; without an address they are filled in by hand. */
export const textRecognition = {
  address: import.meta.env.VITE_TEXT_RECOGNITION ?? '',
  clientID: import.meta.env.VITE_TEXT_RECOGNITION_ID ?? '',
  clientSecret: import.meta.env.VITE_TEXT_RECOGNITION_SECRET ?? '',
}
