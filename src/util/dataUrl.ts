export function readDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

/** Returns the content of a data URL as base64 text. */
export function base64Of(dataUrl: string): string {
  return dataUrl.slice(dataUrl.indexOf(',') + 1)
}

export function dataUrlToFile(dataUrl: string, name: string, type: string): File {
  const bytes = atob(base64Of(dataUrl))
  return new File([Uint8Array.from(bytes, (byte) => byte.charCodeAt(0))], name, { type })
}
