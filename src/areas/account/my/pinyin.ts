type Chooser = (character: string, readings: readonly string[]) => string

/** Characters of the role titles by pinyin. A character with several readings has a row for each. */
const syllables = new Map(
  Object.entries({
    bei: '备',
    beng: '泵',
    cai: '材财采',
    ju: '车',
    che: '车',
    di: '地',
    de: '地',
    diao: '调',
    tiao: '调',
    duan: '端',
    dui: '队',
    duo: '度',
    du: '度',
    gao: '高',
    gong: '工',
    gou: '购',
    guan: '管',
    ji: '机',
    jiao: '交',
    jie: '接',
    liao: '料',
    sha: '砂',
    shang: '商',
    she: '设',
    shi: '施试石',
    dan: '石',
    shu: '输',
    si: '司',
    song: '送',
    tong: '砼',
    wu: '务',
    yan: '验',
    ye: '业',
    yi: '易',
    yun: '运',
  }),
)

const readingsByCharacter = new Map<string, string[]>()
for (const syllable of syllables.keys()) {
  for (const character of getChars(syllable)) {
    readingsByCharacter.set(character, [...(readingsByCharacter.get(character) ?? []), syllable])
  }
}

/** Returns the pinyin of a text, character by character. Characters that are not in the table stay as they are. */
export function getSpell(text: string, chooser?: Chooser, separator = ','): string {
  return text
    .split('')
    .map((character) => {
      const readings = readingsByCharacter.get(character) ?? [character]
      if (readings.length === 1) return readings[0]
      return chooser ? chooser(character, readings) : `[${readings.join(',')}]`
    })
    .join(separator)
}

export function getChars(syllable: string): string[] {
  return [...(syllables.get(syllable) ?? '')]
}

/** In role titles, these characters have the second of their readings in `syllables`. */
const SECOND_READING = ['车', '度']

/** Returns the records sorted by the pinyin of their titles. */
export function sortByPinyin<T extends { title: string }>(records: readonly T[]): T[] {
  const choose: Chooser = (character, readings) => readings[SECOND_READING.includes(character) ? 1 : 0] ?? character
  return records
    .map((record) => ({ record, pinyin: getSpell(record.title, choose).replace(/,/g, '') }))
    .sort((a, b) => Number(a.pinyin > b.pinyin) - Number(a.pinyin < b.pinyin))
    .map(({ record }) => record)
}
