/** Letters and digits that nobody takes for one another. */
const ALPHABET = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'

/** Drawn for secrets: nobody can guess it. */
export function randomString(length: number): string {
  // Bytes above the last full round of the alphabet would favour its first letters.
  const usable = 256 - (256 % ALPHABET.length)
  let text = ''
  while (text.length < length) {
    const [byte = usable] = crypto.getRandomValues(new Uint8Array(1))
    if (byte < usable) text += ALPHABET.charAt(byte % ALPHABET.length)
  }
  return text
}
