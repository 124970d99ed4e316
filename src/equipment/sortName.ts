/** Latin names and numbers come first, then the Chinese names, each in the order of the user's language. */
export function sortName(one: string, other: string): number {
  return Number(isLatin(other)) - Number(isLatin(one)) || one.localeCompare(other)
}

function isLatin(name: string): boolean {
  return name.charCodeAt(0) <= 128
}
