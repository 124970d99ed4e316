/** Puts names in Latin letters and numbers first, then the Chinese ones, each in the order of the user's language. */
export function sortName(one = '', other = ''): number {
  return Number(isLatin(other)) - Number(isLatin(one)) || one.localeCompare(other)
}

function isLatin(name: string): boolean {
  return name.charCodeAt(0) <= 128
}
