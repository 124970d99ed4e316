const FRAME_ID = 'print-iframe'

/** Opens the print dialog for the pages in `container`, using a separate frame. */
export async function printPages(container: HTMLElement): Promise<void> {
  removePrintFrame()
  const frame = Object.assign(document.createElement('iframe'), { id: FRAME_ID, width: '0', height: '0' })
  frame.style.cssText = 'position: absolute; left: -500px; top: -500px; border: 0'
  document.body.append(frame)
  const frameDocument = frame.contentDocument
  if (!frameDocument) return

  // With a strict content security policy, browsers block this style sheet, but not the styles of single elements.
  const style = frameDocument.createElement('style')
  style.textContent = '@page { size: auto; margin: 0 }'
  frameDocument.head.append(style)
  frameDocument.body.style.margin = '0'
  const pictures = [...container.querySelectorAll('canvas')].map((canvas) => {
    const picture = Object.assign(frameDocument.createElement('img'), { src: canvas.toDataURL() })
    picture.style.cssText = 'display: block; width: 100%'
    return picture
  })
  frameDocument.body.append(...pictures)
  await Promise.all(pictures.map((picture) => picture.decode()))
  // Give the frame time to render the pictures.
  await new Promise((resolve) => setTimeout(resolve, 50))
  frame.contentWindow?.focus()
  frame.contentWindow?.print()
}

/** Don't call this right after printing, because some phones still read the frame long after the dialog has opened. */
export function removePrintFrame(): void {
  document.getElementById(FRAME_ID)?.remove()
}
