/** Gives each person a colour, by the first character of the name, or by the second if the first one is taken. */
export function withColours<T extends { userName: string }>(people: readonly T[]): (T & { colour: string })[] {
  const taken = new Set<string>()
  return people.map((person) => {
    const [first = '', second = ''] = person.userName
    const character = taken.has(first) ? second : first
    taken.add(first)
    const digits = character && character.charCodeAt(0).toString(16).slice(1, 4)
    return { ...person, colour: digits.length === 3 ? `#${digits}` : '#000' }
  })
}
