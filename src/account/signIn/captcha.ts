/** The letter o is small, there is no J, and G comes up twice as often. */
const identifyCodes = '1234567890ABCDEFGHIGKLMNoPQRSTUVWXYZ'
const LENGTH = 4

export function newIdentifyCode(): string {
  return Array.from({ length: LENGTH }, () => identifyCodes[randomNum(0, identifyCodes.length)]).join('')
}

/** Nobody can tell the letter case in the picture. */
export function isSameCode(typed: string, drawn: string): boolean {
  return typed.toLowerCase() === drawn.toLowerCase()
}

/** A whole number from a up to b, b excluded. */
export function randomNum(a: number, b: number): number {
  return Math.floor(Math.random() * (b - a) + a)
}
