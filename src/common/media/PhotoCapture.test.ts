import { beforeEach, describe, expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { PHOTO_MAX_SIDE, PHOTO_MAX_SIDE_SMALL, pickPhoto, stampPhoto, takePhoto } from './PhotoCapture'

useTestStore()

const photo = 'data:image/jpeg;base64,AAAA'
const written: [text: string, x: number, y: number][] = []
const CHARACTER_WIDTH = 22
/** The right edge of the last text that has a maximum width. */
let rightEdge = 0
let size: [width: number, height: number] = [4000, 3000]
let decoded: string[] = []

/** The test environment cannot draw. This mocks the pictures' sizes, and records the text written on the canvas. */
beforeEach(() => {
  written.length = 0
  decoded = []
  size = [4000, 3000]
  vi.useFakeTimers({ now: new Date('2026-03-04T05:06:07+08:00'), toFake: ['Date'] })
  vi.stubGlobal(
    'Image',
    class {
      width = size[0]
      height = size[1]
      onload?: () => void
      onerror?: () => void
      set src(address: string) {
        decoded.push(address)
        queueMicrotask(() => (address.endsWith('broken') ? this.onerror?.() : this.onload?.()))
      }
    },
  )
  const context = {
    fillRect: vi.fn(),
    drawImage: vi.fn(),
    measureText: ({ length }: string) => ({ width: length * CHARACTER_WIDTH }),
    fillText(text: string, x: number, y: number, maxWidth?: number) {
      written.push([text, x, y])
      if (maxWidth) rightEdge = x + Math.min(text.length * CHARACTER_WIDTH, maxWidth)
    },
  }
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (this: HTMLCanvasElement, type) {
    return `${type} ${this.width} × ${this.height}`
  })
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  }
})

describe('a stamped picture', () => {
  it.each([
    [PHOTO_MAX_SIDE_SMALL, [4000, 3000], '1000 × 750'],
    [PHOTO_MAX_SIDE_SMALL, [3000, 4000], '750 × 1000'],
    [PHOTO_MAX_SIDE_SMALL, [3000, 3000], '1000 × 1000'],
    [PHOTO_MAX_SIDE_SMALL, [800, 600], '800 × 600'],
    [PHOTO_MAX_SIDE_SMALL, [4032, 3021], '1000 × 749'],
    [PHOTO_MAX_SIDE, [4000, 3000], '2000 × 1500'],
    [PHOTO_MAX_SIDE_SMALL, [6000, 5], '1000 × 1'],
  ] as const)('is scaled down to the limit %i: %j becomes %s', async (limit, original, result) => {
    size = [...original]
    expect(await stampPhoto(limit, photo)).toBe(`image/jpeg ${result}`)
  })

  it('shows where and when it was taken', async () => {
    usePhone({ position: { longitude: 120.1234567, latitude: 30.5, accuracy: 5 }, picture: photo })
    await takePhoto(PHOTO_MAX_SIDE_SMALL)
    expect(written).toEqual([
      ['120.1234567|30.5', 250, 670],
      ['2026-03-04 05:06', 550, 730],
    ])
  })

  it.each<[original: typeof size, left: number, right: number]>([
    [[4000, 3000], 188, 980],
    [[3000, 4000], 20, 730],
  ])('of the size %j contains the whole position, even with many decimals', async (original, left, right) => {
    size = original
    const position = { longitude: 120.15507123456788, latitude: 30.27408456789012, accuracy: 5 }
    usePhone({ position, picture: photo })
    await takePhoto(PHOTO_MAX_SIDE_SMALL)
    expect(written[0]?.slice(0, 2)).toEqual(['120.15507123456788|30.27408456789012', left])
    expect(rightEdge).toBe(right)
  })

  it('shows only the time if there is no position, and in browsers', async () => {
    await stampPhoto(PHOTO_MAX_SIDE_SMALL, photo)
    usePhone().fail('position.current')
    await stampPhoto(PHOTO_MAX_SIDE_SMALL, photo)
    expect(written.map(([text]) => text)).toEqual(['2026-03-04 05:06', '2026-03-04 05:06'])
  })
})

it('accepts base64 text without the prefix of a data URL', async () => {
  await stampPhoto(PHOTO_MAX_SIDE_SMALL, 'AAAA')
  expect(decoded).toEqual([photo])
})

it('returns undefined if the user cancels or the camera fails, and rejects if choosing or reading a picture fails', async () => {
  const phone = usePhone({ picture: null })
  expect(await takePhoto(PHOTO_MAX_SIDE_SMALL)).toBeUndefined()
  expect(useAppStore().snackbar.visible).toBe(false)
  phone.fail('camera.take')
  expect(await takePhoto(PHOTO_MAX_SIDE_SMALL)).toBeUndefined()
  expect(useAppStore().snackbar.text).toBe('摄像头无法打开，请检查相机权限后重试')
  phone.fail('camera.pick')
  await expect(pickPhoto(PHOTO_MAX_SIDE_SMALL)).rejects.toThrow()
  await expect(stampPhoto(PHOTO_MAX_SIDE_SMALL, 'data:image/png,broken')).rejects.toThrow()
})
