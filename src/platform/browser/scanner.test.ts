import { expect, it, onTestFinished, vi } from 'vitest'
import { scanCode } from './scanner'

it.each([
  ['scans the code', false, '货单1'],
  ['does not open if the user has gone back while the camera was starting', true, undefined],
])('%s', async (_, goesBack, text) => {
  const track = { stop: vi.fn(), getCapabilities: () => ({}) }
  const tracks = { getTracks: () => [track], getVideoTracks: () => [track] }
  const stream = Object.assign(Object.create(MediaStream.prototype) as MediaStream, tracks)
  const getUserMedia = async () => {
    if (goesBack) window.dispatchEvent(new Event('popstate'))
    return stream
  }
  const detect = async () => [{ rawValue: '货单1' }]
  const Detector = Object.assign(
    function detector() {
      return { detect }
    },
    { getSupportedFormats: async () => ['qr_code'] },
  )
  vi.stubGlobal('BarcodeDetector', Detector)
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  const showModal = vi.spyOn(HTMLDialogElement.prototype, 'showModal')
  // The test environment has no video frames.
  Object.defineProperty(HTMLVideoElement.prototype, 'videoWidth', { value: 640, configurable: true })
  onTestFinished(() => {
    vi.unstubAllGlobals()
    showModal.mockRestore()
    Reflect.deleteProperty(HTMLVideoElement.prototype, 'videoWidth')
  })

  expect(await scanCode({ prompt: '请扫码' })).toBe(text)
  expect(showModal).toHaveBeenCalledTimes(goesBack ? 0 : 1)
  expect(track.stop).toHaveBeenCalled()
})
