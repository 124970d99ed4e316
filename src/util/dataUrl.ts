export function readDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

export function dataUrlFile(dataUrl: string, name: string, type: string): File {
  const bytes = atob(dataUrl.slice(dataUrl.indexOf(',') + 1))
  return new File([Uint8Array.from(bytes, (byte) => byte.charCodeAt(0))], name, { type })
}
