/**
 * Scales a picture down to the given longest side, and passes it to the callback as a data URL of the same type. Not
 * used by any screen.
 */
export function compressPic(
  dataUrl: string,
  longestSide: number,
  quality: number,
  callback: (dataUrl: string) => void,
): void {
  const picture = new Image()
  picture.onload = () => {
    const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(picture.width * scale)
    canvas.height = Math.round(picture.height * scale)
    canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
    callback(canvas.toDataURL(getMimeType(dataUrl), quality))
  }
  picture.src = dataUrl
}

/** Returns the MIME type of a data URL. */
export function getMimeType(dataUrl: string): string {
  return /^data:([^;,]*)/.exec(dataUrl)?.[1] ?? ''
}
