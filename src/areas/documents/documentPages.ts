// The library's build for older web views, which are common on cheap phones.
import { getDocument, PDFWorker, type PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs'
import RendererWorker from './documentWorker?worker'

/** The documents use the phone's Chinese fonts. These tables map their character codes to characters. */
const characterMaps = import.meta.glob<string>('/node_modules/pdfjs-dist/cmaps/{Adobe-GB1-*,GB*,UniGB-*}.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})

/** Loads the tables for the library from the app's own files. */
class CharacterMapLoader {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const mapUrl = characterMaps[`/node_modules/pdfjs-dist/cmaps/${filename}`]
    if (!mapUrl) throw new Error(`${filename} is missing in the app`)
    return new Uint8Array(await (await fetch(mapUrl)).arrayBuffer())
  }
}

export interface DocumentPages {
  /** Draws the pages below each other, with at least two pixels per CSS pixel. */
  drawInto(container: HTMLElement): Promise<void>
  content(): Promise<Blob>
  close(): void
}

export async function openDocument(url: string): Promise<DocumentPages> {
  const port = new RendererWorker()
  const worker = PDFWorker.create({ port })
  const loadingTask = getDocument({ url, worker, cMapUrl: '/', BinaryDataFactory: CharacterMapLoader })
  const close = () => void loadingTask.destroy().finally(() => port.terminate())
  try {
    const document = await loadingTask.promise
    return {
      drawInto: (container) => drawPages(document, container),
      content: async () => new Blob([new Uint8Array(await document.getData())], { type: 'application/pdf' }),
      close,
    }
  } catch (error) {
    close()
    throw error
  }
}

async function drawPages(document: PDFDocumentProxy, container: HTMLElement): Promise<void> {
  const width = container.clientWidth * Math.max(2, devicePixelRatio)
  for (let number = 1; number <= document.numPages; number += 1) {
    const page = await document.getPage(number)
    const viewport = page.getViewport({ scale: width / page.getViewport({ scale: 1 }).width })
    const canvas = Object.assign(container.ownerDocument.createElement('canvas'), {
      width: Math.floor(viewport.width),
      height: Math.floor(viewport.height),
    })
    container.append(canvas)
    await page.render({ canvas, viewport }).promise
  }
}
