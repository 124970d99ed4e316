/** The letter o is small, there is no J, and G comes up twice as often. */
const identifyCodes = '1234567890ABCDEFGHIGKLMNoPQRSTUVWXYZ'
const CODE_LENGTH = 4

export function newIdentifyCode(): string {
  return Array.from({ length: CODE_LENGTH }, () => identifyCodes[randomNum(0, identifyCodes.length)]).join('')
}

/** Ignores upper and lower case, which nobody can tell apart in the picture. */
export function isSameCode(typed: string, drawn: string): boolean {
  return typed.toLowerCase() === drawn.toLowerCase()
}

/** A random whole number from a up to, but not including, b. */
export function randomNum(a: number, b: number): number {
  return Math.floor(Math.random() * (b - a) + a)
}
