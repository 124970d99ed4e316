import { createHash } from 'node:crypto'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { Settings } from '@/config/settings'
import type { PhoneState } from '@/platform/simulated/phone'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { useUpdateStore } from '@/store/modules/update'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { setDevMode } from '@/util/devMode'
import { LocalStore } from '@/util/localStore'
import { funcClearCache } from '../parts/appPackage'
import { checkAPKUpdateStep, funcClickCheckAPKUpdate, funcDownloadVersion } from './appUpdate'

vi.mock('@/ui/alert')

useTestStore()
const server = useLocalServer()
const PACKAGE = 'externalData/kro0.1.18.apk'
const CONTENT = 'the new version'

beforeEach(async () => {
  await signInAs('driver', server)
  publish({ uri: '/fs/files/releases/kro.apk' })
})

function publish(attachment: { uri: string; digest?: string }) {
  Object.assign(server.world.releases.find('android') ?? {}, { appVer: '0.1.18', attachments: [attachment] })
}

function simulatePhone(settings: Partial<PhoneState> = {}) {
  const phone = usePhone({ fetch: async () => new Response(CONTENT), ...settings })
  const countInstalls = () => phone.calls.filter(({ method }) => method === 'files.openWith').length
  return Object.assign(phone, { countInstalls })
}

const isUpdateOffered = () => useUpdateStore().getIsUpdateVersion
const getSnackbarText = () => useAppStore().getSnackBar.text

/** Checks for updates as the sign-in does, then waits for the result. */
async function waitForUpdateOffer() {
  await checkAPKUpdateStep(AppBus.vm)
  await vi.waitFor(() => expect(isUpdateOffered()).toBe(true))
  useUpdateStore().setIsUpdateVersion({ value: false })
}

describe('the app package', () => {
  it('is opened in the installer once it is complete', async () => {
    const phone = simulatePhone()
    await waitForUpdateOffer()
    const progress: number[] = []
    useUpdateStore().$subscribe((_, { updateProgressPre }) => progress.push(updateProgressPre), { flush: 'sync' })
    const download = funcDownloadVersion()
    await funcDownloadVersion()
    expect(getSnackbarText()).toBe('新版本正在下载，请稍后点击')
    expect(phone.countInstalls()).toBe(0)

    await download
    expect(progress).toEqual([10, 20, 30, 40, 50, 60, 70, 80, 90, 0])
    expect(await phone.state.files.get(PACKAGE)?.text()).toBe(CONTENT)
    expect([phone.countInstalls(), LocalStore.get('downloadAPKFinish')]).toEqual([1, 'true'])

    await funcDownloadVersion()
    expect(phone.countInstalls()).toBe(2)
    expect(phone.calls.filter(({ method }) => method === 'files.download')).toHaveLength(1)
  })

  it('is offered again after an interrupted download', async () => {
    const phone = simulatePhone({ downloadBreaksAt: 0.4 })
    await waitForUpdateOffer()
    await funcDownloadVersion()
    expect([isUpdateOffered(), getSnackbarText(), useUpdateStore().getUpdateProgressPre]).toEqual([
      true,
      '新版本下载失败，请重试',
      0,
    ])
    expect([phone.countInstalls(), phone.state.files.size, LocalStore.get('downloadAPKFinish')]).toEqual([0, 0, null])

    phone.state.downloadBreaksAt = 1
    await funcDownloadVersion()
    expect(phone.countInstalls()).toBe(1)
  })

  it.each([
    ['from an HTTP address', { uri: 'http://packages.example/kro.apk' }, 0],
    ['with a wrong digest', { uri: '/kro.apk', digest: createHash('sha256').update('other').digest('hex') }, 0],
    ['with the right digest', { uri: '/kro.apk', digest: createHash('sha256').update(CONTENT).digest('hex') }, 1],
  ])(
    'is installed only if it comes from an HTTPS address and has the right digest: %s',
    async (_, attachment, installs) => {
      publish(attachment)
      const phone = simulatePhone()
      await waitForUpdateOffer()
      await funcDownloadVersion()
      expect([phone.countInstalls(), phone.state.files.size]).toEqual([installs, installs])
    },
  )

  it('is downloaded again if the app starts with an incomplete file', async () => {
    const phone = simulatePhone({ files: new Map([[PACKAGE, new Blob(['the n'])]]) })
    LocalStore.set('downloadAPKFinish', 'false')
    await funcClickCheckAPKUpdate()
    expect(isUpdateOffered()).toBe(true)

    await checkAPKUpdateStep(AppBus.vm)
    await vi.waitFor(() => expect(phone.countInstalls()).toBe(1))
    expect(await phone.state.files.get(PACKAGE)?.text()).toBe(CONTENT)
  })

  it('is not downloaded if its version has been installed in another way', async () => {
    const phone = simulatePhone({ version: '0.1.18' })
    LocalStore.set('downloadAPKFinish', 'false')
    await checkAPKUpdateStep(AppBus.vm)
    await vi.waitFor(() => expect(LocalStore.get('downloadAPKFinish')).toBeNull())
    expect(phone.calls.map(({ method }) => method)).not.toContain('files.download')
  })

  it('is the one for Android also in developer mode, which loads the release for iPhones too', async () => {
    setDevMode(true)
    onTestFinished(() => setDevMode(false))
    const log = vi.spyOn(DebugLog, 'log')
    simulatePhone()
    await waitForUpdateOffer()
    await vi.waitFor(() => expect(log).toHaveBeenCalledWith(expect.stringContaining('IOSAppServerVersion')))
    expect(useUpdateStore().getAppDownloadUrl).toContain('/kro.apk')
  })
})

it.each([
  ['Android', '0.1.3', 'opener.inWebView'],
  ['Android', '0.1.4', 'files.openWith'],
  ['iOS', '0.1.7', 'opener.inWebView'],
  ['iOS', '0.1.8', 'opener.inSystemBrowser'],
] as const)('updates an app on %s with version %s through %s', async (platform, version, expectedMethod) => {
  const { iosStorePages } = Settings
  Object.assign(Settings, { iosStorePages: { main: 'https://store.example/', construction: 'https://store.example/' } })
  onTestFinished(() => void Object.assign(Settings, { iosStorePages }))
  const phone = simulatePhone({ platform, version })
  await waitForUpdateOffer()
  await funcDownloadVersion()
  expect(phone.calls.at(-1)?.method).toBe(expectedMethod)
})

it('clears packages and videos, and shows the result after the last file is deleted', async () => {
  const oldVideoPaths = ['externalData/files', 'externalData/files/videos', 'externalData/files/videos/1.mp4']
  const paths = [
    'externalData/kro0.1.16.apk',
    'externalData/notes.txt',
    'cache/VID_1.mp4',
    'cache/keep.txt',
    ...oldVideoPaths,
  ]
  const files = new Map(paths.map((path) => [path, path.includes('.') ? new Blob(['x']) : null]))
  const phone = simulatePhone({ files })
  vi.mocked(showAlert).mockImplementation(
    () => void remainingFiles.push([...files.keys()].map((path) => path.split('/').pop())),
  )
  const remainingFiles: unknown[] = []
  await funcClearCache()
  expect(remainingFiles).toEqual([['notes.txt', 'keep.txt', 'files', 'videos']])
  expect(showAlert).toHaveBeenLastCalledWith(expect.objectContaining({ message: '清除成功' }))

  files.set('externalData/kro0.1.16.apk', new Blob(['x']))
  phone.fail('files.remove')
  await funcClearCache()
  expect(showAlert).toHaveBeenLastCalledWith(expect.objectContaining({ message: '清除失败' }))
})
