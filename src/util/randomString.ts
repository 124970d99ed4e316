/** Letters and digits, without some that look alike, such as 0 and O. */
const ALPHABET = 'ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz2345678'

/** Returns a random text that is safe to use as a password. */
export function randomString(length: number): string {
  // Skips the highest bytes, because they would make the first letters of the alphabet more likely.
  const usable = 256 - (256 % ALPHABET.length)
  let text = ''
  while (text.length < length) {
    const [byte = usable] = crypto.getRandomValues(new Uint8Array(1))
    if (byte < usable) text += ALPHABET.charAt(byte % ALPHABET.length)
  }
  return text
}
