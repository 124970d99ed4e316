/** Returns white or dark text, whichever is easier to read on a background color such as "#40d976". */
export function getTextColor(color: string): string {
  const [red = 0, green = 0, blue = 0] = (color.match(/[\da-f]{2}/gi) ?? []).map((channel) =>
    toLinearLight(parseInt(channel, 16)),
  )
  // At 0.2 both have about the same contrast.
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.2 ? 'var(--text)' : '#fff'
}

/** Converts a color channel from 0–255 to linear light from 0 to 1, by reversing the gamma correction of sRGB. */
function toLinearLight(channel: number): number {
  const value = channel / 255
  return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
}
