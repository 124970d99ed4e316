import { beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { PhoneState, SimulatedPhone } from '@/platform/simulated/phone'
import { useAppStore } from '@/store/modules/app'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { askUserToChoose, showAlert } from '@/ui/alert'
import { useVideoRecorder } from './useVideoRecorder'
import { estimateSizes, UpCompress, UpNative } from './videoConversion'

vi.mock('@/ui/alert')
useTestStore()
beforeEach(() => {
  vi.clearAllMocks()
  choose('压缩版')
})

const recording = { directory: 'media', path: 'clip.mp4' } as const

function choose(version?: '高清版' | '压缩版'): void {
  vi.mocked(askUserToChoose).mockResolvedValue(version && version === '压缩版')
}

function recorderOn(settings: Partial<PhoneState> = {}) {
  const phone = usePhone(settings)
  const videos: string[] = []
  const scope = effectScope()
  const recorder = scope.run(() => useVideoRecorder((dataUrl) => videos.push(dataUrl)))
  if (!recorder) throw new Error('The scope has ended')
  return { phone, videos, leave: () => scope.stop(), ...recorder }
}

/** Returns the conversions that the phone has run, with their format if there is one. */
function conversions({ calls }: SimulatedPhone): string[] {
  return calls
    .filter(({ method }) => method === 'video.transcode' || method === 'video.compress')
    .map(({ method, args }) => {
      const { width, height, bitRate } = (args[2] ?? {}) as { width?: number; height?: number; bitRate?: number }
      return width ? `${method} ${width} × ${height}, ${bitRate}` : method
    })
}

describe('video conversion', () => {
  const done = ['已完成33%', '已完成66%', '已完成100%']
  const compressed = ['已完成33.33%', '已完成66.66%', '已完成100%']

  it.each([
    ['高清版', 'Android', '0.1.6', ['video.transcode 1024 × 768, 20000000'], done],
    ['高清版', 'Android', '0.1.7', ['video.compress'], compressed],
    ['高清版', 'Android', '', ['video.compress'], compressed],
    ['高清版', 'iOS', '0.1.6', ['video.transcode 640 × 640, 24000000'], done],
    ['高清版', 'iOS', '0.2.0', ['video.transcode 1024 × 768, 24000000', 'video.compress'], []],
    ['压缩版', 'Android', '0.1.6', ['video.transcode 640 × 640, 1000000'], ['进度33%', '进度66%', '进度100%']],
  ] as const)('depends on quality and app version: %s, %s "%s"', async (choice, platform, version, steps, progress) => {
    const phone = usePhone({ platform, version, files: new Map([['media/clip.mp4', new Blob(['clip'])]]) })
    const progressTexts: string[] = []
    const converted = await (choice === '高清版' ? UpNative : UpCompress)(recording, (text) => progressTexts.push(text))
    expect(conversions(phone)).toEqual(steps)
    expect(progressTexts).toEqual(progress)
    expect([...phone.state.files.keys()]).toEqual(['media/clip.mp4', `media/${converted.path}`])
  })

  it.each([
    ['Android', { highQuality: '4.00MB', small: '0.75MB' }],
    ['iOS', { highQuality: '17.20MB', small: '3.23MB' }],
  ] as const)('estimates the file sizes on %s', (platform, sizes) => {
    usePhone({ platform })
    expect(estimateSizes(30 * 1024 * 1024)).toEqual(sizes)
  })
})

it('adds a video with its thumbnail, and deletes all files from the phone when the user leaves the page', async () => {
  const { phone, videos, clip, obtainVideo, leave } = recorderOn({
    clip: new File(['clip'], 'clip.mov', { type: 'video/quicktime' }),
  })
  await obtainVideo()
  expect(videos).toEqual([`data:video/mp4;base64,${btoa('clip')}`])
  await vi.waitFor(() => expect(clip.value?.thumbnail).toContain('data:image'))
  expect(phone.state.files.has('media/clip.mov')).toBe(false)
  expect(phone.state.files.size).toBe(2)
  leave()
  await vi.waitFor(() => expect(phone.state.files.size).toBe(0))
})

it('keeps the video if its thumbnail cannot be created', async () => {
  const { phone, videos, clip, obtainVideo } = recorderOn()
  phone.fail('video.thumbnail')
  await obtainVideo()
  await vi.waitFor(() => expect(phone.calls.at(-1)?.method).toBe('video.thumbnail'))
  expect(videos).toHaveLength(1)
  expect(clip.value).toMatchObject({ thumbnail: '' })
  expect(useAppStore().snackbar.visible).toBe(false)
})

describe('no video is added', () => {
  const refused = { storageWriting: 'refused', phoneState: 'granted', camera: 'granted' } as const
  const failed = '转码失败，请重新拍摄'

  it.each<[string, Partial<PhoneState>, Parameters<SimulatedPhone['fail']>[0][], string | undefined]>([
    ['the user cancels the recording', { clip: null }, [], undefined],
    ['the recording fails', {}, ['video.record'], undefined],
    ['the user refuses the storage permission', { permissions: refused }, [], '写入权限申请失败'],
    ['the transcoder fails in an old app', { version: '0.1.6' }, ['video.transcode'], failed],
    ['the transcoder fails on an iPhone', { platform: 'iOS' }, ['video.transcode'], failed],
    ['both the transcoder and the compressor fail', {}, ['video.transcode', 'video.compress'], failed],
    ['the result cannot be read', {}, ['files.read'], failed],
  ])('when %s', async (_what, settings, failures, tip) => {
    const { phone, videos, clip, progress, obtainVideo } = recorderOn(settings)
    failures.forEach((method) => phone.fail(method))
    await obtainVideo()
    const { visible, text } = useAppStore().snackbar
    expect(visible ? text : undefined).toBe(tip)
    expect([videos, clip.value, progress.value]).toEqual([[], undefined, undefined])
    await vi.waitFor(() => expect(phone.state.files.size).toBe(0))
  })

  it('when the user goes back instead of choosing a size', async () => {
    choose()
    const { phone, videos, clip, obtainVideo } = recorderOn()
    await obtainVideo()
    expect([videos, clip.value, conversions(phone)]).toEqual([[], undefined, []])
    await vi.waitFor(() => expect(phone.state.files.size).toBe(0))
  })

  it('when the recording is too short', async () => {
    const { phone, videos, obtainVideo } = recorderOn({ clip: new File(['clip'], 'clip.avi') })
    await obtainVideo()
    expect(showAlert).toHaveBeenCalledWith(expect.objectContaining({ title: '拍摄失败', message: '拍摄时间过短' }))
    expect(askUserToChoose).not.toHaveBeenCalled()
    expect(videos).toEqual([])
    await vi.waitFor(() => expect(phone.state.files.size).toBe(0))
  })
})

it('uses the compressor if the transcoder fails in a newer app', async () => {
  const { phone, videos, obtainVideo } = recorderOn({ version: '0.1.7' })
  phone.fail('video.transcode')
  await obtainVideo()
  expect(conversions(phone).at(-1)).toBe('video.compress')
  expect(videos).toHaveLength(1)
})

it('does not add the video after the user has left the page', async () => {
  const { phone, videos, progress, obtainVideo, leave } = recorderOn({ transcodingTime: 90 })
  const recorded = obtainVideo()
  await vi.waitFor(() => expect(progress.value).toContain('进度'), { interval: 5 })
  leave()
  await recorded
  expect(videos).toEqual([])
  expect(useAppStore().snackbar.visible).toBe(false)
  await vi.waitFor(() => expect(phone.state.files.size).toBe(0))
})
