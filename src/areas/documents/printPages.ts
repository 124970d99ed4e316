const FRAME = 'print-iframe'

/** Opens the print dialog for the pages in an area, using a separate frame. */
export async function printPages(area: HTMLElement): Promise<void> {
  removePrintFrame()
  const frame = Object.assign(document.createElement('iframe'), { id: FRAME, width: '0', height: '0' })
  frame.style.cssText = 'position: absolute; left: -500px; top: -500px; border: 0'
  document.body.append(frame)
  const page = frame.contentDocument
  if (!page) return

  // With a strict content security policy, browsers block this style sheet, but not the styles of single elements.
  const style = page.createElement('style')
  style.textContent = '@page { size: auto; margin: 0 }'
  page.head.append(style)
  page.body.style.margin = '0'
  const pictures = [...area.querySelectorAll('canvas')].map((canvas) => {
    const picture = Object.assign(page.createElement('img'), { src: canvas.toDataURL() })
    picture.style.cssText = 'display: block; width: 100%'
    return picture
  })
  page.body.append(...pictures)
  await Promise.all(pictures.map((picture) => picture.decode()))
  await new Promise((go) => setTimeout(go, 50))
  frame.contentWindow?.focus()
  frame.contentWindow?.print()
}

/** Call this only when the viewer closes, because some phones still read the frame long after the dialog has opened. */
export function removePrintFrame(): void {
  document.getElementById(FRAME)?.remove()
}
