/** Gives each person a color based on the first character of the name, or on the second if the first is taken. */
export function withColors<T extends { userName: string }>(people: readonly T[]): (T & { color: string })[] {
  const taken = new Set<string>()
  return people.map((person) => {
    const [first = '', second = ''] = person.userName
    const character = taken.has(first) ? second : first
    taken.add(first)
    // The codes of Latin letters have too few digits for a color. Such names get black.
    const digits = character && character.charCodeAt(0).toString(16).slice(1, 4)
    return { ...person, color: digits.length === 3 ? `#${digits}` : '#000' }
  })
}
