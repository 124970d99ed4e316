/** The characters of a code. The o is lower-case, and G takes the place of J. */
const identifyCodes = '1234567890ABCDEFGHIGKLMNoPQRSTUVWXYZ'
const CODE_LENGTH = 4

export function newIdentifyCode(): string {
  return Array.from({ length: CODE_LENGTH }, () => identifyCodes[randomNum(0, identifyCodes.length)]).join('')
}

/** Ignores case, because upper and lower case look alike in the picture. */
export function isSameCode(typed: string, drawn: string): boolean {
  return typed.toLowerCase() === drawn.toLowerCase()
}

/** Returns a random integer from a up to, but not including, b. */
export function randomNum(a: number, b: number): number {
  return Math.floor(Math.random() * (b - a) + a)
}
