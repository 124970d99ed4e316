import encodeQR, { type ErrorCorrection } from 'qr'
import { DebugLog } from '@/util/debugLog'

interface QrcodeOptions {
  /** Error correction level: how much of the code may be dirty or torn. */
  correction?: ErrorCorrection
  /** The white border, in squares. */
  margin?: number
  /** In pixels; by default four for each square. */
  width?: number
}

/** Draws a text as a QR code. If the text does not fit into one, the canvas stays as it is. */
export function drawQrcode(canvas: HTMLCanvasElement | null, text: string, options: QrcodeOptions = {}): void {
  const context = canvas?.getContext('2d')
  if (!context || !text) return
  const { correction = 'medium', margin = 4 } = options
  try {
    const squares = encodeQR(text, 'raw', { ecc: correction, border: margin })
    const width = options.width ?? squares.length * 4
    paint(context, squares, width)
    DebugLog.log('QRCode success!')
  } catch (error) {
    DebugLog.log(error)
  }
}

function paint(context: CanvasRenderingContext2D, squares: boolean[][], width: number): void {
  context.canvas.width = context.canvas.height = width
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, width)
  context.fillStyle = '#000'
  // Squares begin and end on whole pixels, because blurred edges are harder to scan.
  const edge = (index: number) => Math.round((index * width) / squares.length)
  squares.forEach((row, y) =>
    row.forEach((isBlack, x) => {
      if (isBlack) context.fillRect(edge(x), edge(y), edge(x + 1) - edge(x), edge(y + 1) - edge(y))
    }),
  )
}
