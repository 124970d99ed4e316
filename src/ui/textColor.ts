/** Returns white or dark text, whichever is easier to read on a background color such as "#40d976". */
export function getTextColor(color: string): string {
  const [red = 0, green = 0, blue = 0] = (color.match(/[\da-f]{2}/gi) ?? []).map((part) =>
    luminanceOf(parseInt(part, 16)),
  )
  // At 0.2 both have about the same contrast.
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.2 ? 'var(--text)' : '#fff'
}

/** Returns the linear light of one color channel, from 0 to 1, by reversing the gamma correction of sRGB. */
function luminanceOf(part: number): number {
  const share = part / 255
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
}
