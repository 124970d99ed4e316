import { UnavailableError } from '../errors'
import type { Scanner } from '../types'
import './scanner.css'

interface CodeDetector {
  detect(source: HTMLVideoElement): Promise<{ rawValue: string }[]>
}

declare global {
  /** Missing in some browsers. In others it exists but supports no formats. */
  var BarcodeDetector: { new (): CodeDetector; getSupportedFormats(): Promise<string[]> } | undefined
}

const POLL_INTERVAL_MS = 200

/** Shows the camera full screen until it detects a code or the user cancels. */
export const scanCode: Scanner['scan'] = async ({ prompt }) => {
  const detector = await findDetector()
  let hasLeft = false
  let view: ReturnType<typeof openView> | undefined
  const leave = () => {
    hasLeft = true
    view?.dialog.close()
  }
  addEventListener('popstate', leave)
  let stream: MediaStream | undefined
  try {
    stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
    // The user may have gone back while the camera was starting.
    if (hasLeft) return undefined
    view = openView(prompt, stream)
    const { dialog, video } = view
    while (dialog.open) {
      // There is nothing to scan before the first video frame.
      const [code] = video.videoWidth ? await detector.detect(video) : []
      if (code?.rawValue && dialog.open) return code.rawValue
      await new Promise((resolve) => setTimeout(resolve, POLL_INTERVAL_MS))
    }
    return undefined
  } finally {
    removeEventListener('popstate', leave)
    stream?.getTracks().forEach((track) => track.stop())
    view?.dialog.remove()
  }
}

async function findDetector(): Promise<CodeDetector> {
  const { BarcodeDetector } = globalThis
  const formats = navigator.mediaDevices ? await BarcodeDetector?.getSupportedFormats() : []
  if (!BarcodeDetector || !formats?.includes('qr_code')) throw new UnavailableError('The scanner')
  return new BarcodeDetector()
}

function openView(prompt: string, stream: MediaStream): { dialog: HTMLDialogElement; video: HTMLVideoElement } {
  const dialog = document.createElement('dialog')
  dialog.className = 'kro-scanner'
  const video = Object.assign(document.createElement('video'), { srcObject: stream, muted: true, playsInline: true })
  const frame = Object.assign(document.createElement('p'), { textContent: prompt })
  const footer = document.createElement('footer')
  const [track] = stream.getVideoTracks()
  if (track && 'torch' in track.getCapabilities()) footer.append(torchButton(track))
  footer.append(button('取消', () => dialog.close()))
  dialog.append(video, frame, footer)
  document.body.append(dialog)
  dialog.showModal()
  void video.play()
  return { dialog, video }
}

function torchButton(track: MediaStreamTrack): HTMLButtonElement {
  let torch = false
  return button('手电筒', () => {
    torch = !torch
    void track.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] })
  })
}

function button(caption: string, onclick: () => void): HTMLButtonElement {
  return Object.assign(document.createElement('button'), { type: 'button', textContent: caption, onclick })
}
