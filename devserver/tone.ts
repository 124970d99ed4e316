const SAMPLE_RATE = 8000

/** Creates a WAV file with a tone of one second. */
export function createTone(): Uint8Array<ArrayBuffer> {
  const header = new DataView(new ArrayBuffer(44))
  const writeText = (offset: number, text: string) =>
    [...text].forEach((letter, i) => header.setUint8(offset + i, letter.charCodeAt(0)))
  writeText(0, 'RIFF')
  header.setUint32(4, 36 + SAMPLE_RATE, true)
  writeText(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  // PCM, one channel, eight bits.
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, SAMPLE_RATE, true)
  header.setUint32(28, SAMPLE_RATE, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true)
  writeText(36, 'data')
  header.setUint32(40, SAMPLE_RATE, true)
  const samples = Array.from(
    { length: SAMPLE_RATE },
    (_, index) => 128 + 40 * Math.sin((2 * Math.PI * 440 * index) / SAMPLE_RATE),
  )
  return new Uint8Array([...new Uint8Array(header.buffer), ...samples])
}
