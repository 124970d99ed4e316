import type { Page } from '@playwright/test'
import { pathOf } from '../devserver/app'
import { button } from './fields'
import { expect, openApp, test as base } from './fixtures'
import { Phone } from './phoneShell'

const test = base.extend<{ phone: Phone }>({
  phone: async ({ page, baseURL }, use) => use(await Phone.install(page, baseURL ?? '')),
})

const tab = (page: Page, name: string) => page.getByRole('navigation').getByRole('button', { name })
const visit = (page: Page, route: string) => page.evaluate((name) => (location.hash = `#/${name}`), route)

/** Throws an error as a plugin does. */
function throwPluginError(code: string): never {
  throw Object.assign(new Error('refused'), { code })
}

test('the app signs in once per start, sends the ID of the phone and handles push messages', async ({
  page,
  phone,
  server,
  signIn,
}) => {
  // Without a token for the speech service, the app uses the phone's text-to-speech.
  await server.fail({ path: pathOf('FETCH_TTS_TOKEN'), status: 404 })
  await openApp(page)
  // A user cannot type before the splash screen has closed.
  await expect.poll(() => phone.getCalls('SplashScreen.hide').length).toBe(1)
  await signIn('driver')
  await expect(tab(page, '货单')).toBeVisible()
  const getRequests = async (path: RegExp) => (await server.requests()).filter((request) => path.test(request.path))
  const [signedIn] = await getRequests(/auth\/token\/new/)
  expect(signedIn?.body).toMatchObject({ clientType: 'APP', clientInfo: 'a-phone' })
  // The push service accepts an alias and tags only after its start. The tags are set twice, because the user's chat ID
  // arrives later.
  await expect.poll(() => phone.getCalls('JPush.setTags').length).toBe(2)
  const pushes = phone.calls.map(({ method }) => method).filter((method) => /JPush.(start|set[AT])/.test(method))
  expect(pushes).toEqual(['JPush.startJPush', 'JPush.setAlias', 'JPush.setTags', 'JPush.setTags'])
  // The phone sends the same event for notifications and messages. Only messages update the unread count, which is set
  // again when the chats have loaded.
  await expect.poll(() => phone.getCalls('Badge.set')).toHaveLength(2)
  const notice = (content: string, extra: object) => ({ content, rawData: { extra } })
  await phone.emit('JPush', 'notificationReceived', notice('shown by the phone', { notificationId: 5 }))
  await phone.emit('JPush', 'notificationReceived', notice('3号车已到达', { type: 'text_voice' }))
  await expect.poll(() => phone.getCalls('TextToSpeech.speak')).toMatchObject([{ text: '3号车已到达', lang: 'zh-CN' }])
  await expect.poll(() => phone.getCalls('Badge.set')).toHaveLength(4)

  await page.reload()
  await expect(tab(page, '货单')).toBeVisible()
  await expect.poll(() => phone.getCalls('JPush.setTags').length).toBe(3)
  expect(await getRequests(/auth\/token\/new/)).toHaveLength(2)
})

test('the back key returns to the previous screen, and closes the app when pressed twice on a screen of the navigation bar', async ({
  page,
  phone,
  signIn,
}) => {
  await openApp(page)
  await signIn('driver')
  await tab(page, '我的').click()
  await page.getByRole('button', { name: '关于' }).click()
  await page.getByRole('button', { name: '我的位置' }).click()
  await expect(page).toHaveURL(/#\/mapmylocation$/)
  await phone.pressBack()
  await expect(page).toHaveURL(/#\/about$/)
  await phone.pressBack()
  await expect(page).toHaveURL(/#\/myinfo$/)

  await phone.pressBack()
  await expect(page.getByText('再点击一次退出!')).toBeVisible()
  expect(phone.getCalls('App.exitApp')).toEqual([])
  await phone.pressBack()
  await expect.poll(() => phone.getCalls('App.exitApp')).toHaveLength(1)
})

test('an expired session ends when the app resumes, and the back key does not return to the last screen', async ({
  page,
  phone,
  signIn,
}) => {
  await openApp(page)
  await signIn('driver')
  await expect(tab(page, '货单')).toBeVisible()
  await phone.emit('App', 'resume')
  await expect.poll(() => phone.getCalls('Badge.clear')).toHaveLength(1)
  await tab(page, '我的').click()
  await page.getByRole('button', { name: '关于' }).click()
  await expect(page).toHaveURL(/#\/about$/)
  await page.evaluate(() => localStorage.setItem('expire', '2020-01-01T00:00:00+08:00'))
  await phone.emit('App', 'resume')
  await expect(button(page, '登录')).toBeVisible()
  await phone.pressBack()
  await expect(page.getByText('再点击一次退出!')).toBeVisible()
})

test('codes can be scanned, and pictures and videos added to a report, also after cancelling or a restart', async ({
  page,
  phone,
  signIn,
}) => {
  const picture = await page.screenshot()
  await page.route('**/_capacitor_file_/cache/1.jpg', (route) =>
    route.fulfill({ body: picture, contentType: 'image/png' }),
  )
  await openApp(page)
  await signIn('customer')
  await tab(page, '订单').click()
  await page.getByRole('article').first().click()
  await expect(page).not.toHaveURL(/orderlist/)

  phone.handlers['CapacitorBarcodeScanner.scanBarcode'] = () => ({ ScanResult: '<b>code</b> 7', format: 0 })
  await visit(page, 'qrcodescan')
  await expect(page.getByText('<b>code</b> 7')).toBeVisible()
  // The user cancels any later scan.
  phone.handlers['CapacitorBarcodeScanner.scanBarcode'] = () => throwPluginError('OS-PLUG-BARC-0006')

  await visit(page, 'orderreport')
  const takePicture = async () => {
    await button(page, '拍摄').click()
    await button(page, '拍照').click()
  }
  phone.handlers['Camera.getPhoto'] = () => Promise.reject(new Error('User cancelled photos app'))
  await takePicture()
  await expect.poll(() => phone.getCalls('Camera.getPhoto')).toHaveLength(1)
  const photo = { path: 'file:///cache/1.jpg', format: 'jpeg', saved: false }
  phone.handlers['Camera.getPhoto'] = () => photo
  await takePicture()
  await expect(button(page, '查看图片')).toHaveCount(1)
  await expect(page.getByText('图片无法读取')).toBeHidden()

  // The phone ends the app while the camera is open, and delivers the picture after the restart.
  phone.handlers['Camera.getPhoto'] = () => new Promise(() => undefined)
  await takePicture()
  await expect.poll(() => phone.getCalls('Camera.getPhoto')).toHaveLength(3)
  await page.reload()
  await expect(page.getByText('读取中......')).toBeVisible()
  const taken = { pluginId: 'Camera', methodName: 'getPhoto', success: true, data: photo }
  await phone.emit('App', 'appRestoredResult', taken)
  await expect(button(page, '查看图片')).toHaveCount(2)

  // The camera app has no time limit, so a clip that is too long is cut before it is compressed.
  Object.assign(phone.handlers, {
    'Filesystem.stat': () => ({ type: 'file', size: 3_000_000 }),
    'Camera.recordVideo': ({ includeMetadata }) => ({
      type: 1,
      uri: '/cache/long.mp4',
      saved: false,
      metadata: includeMetadata ? { duration: 25 } : undefined,
    }),
    'VideoEditor.edit': ({ trim }) => ({ file: { path: `file:///cache/${trim ? 'short' : 'small'}.mp4` } }),
    'VideoEditor.thumbnail': () => ({ file: { path: 'file:///cache/1.jpg' } }),
  } satisfies Phone['handlers'])
  await page.route('**/_capacitor_file_/cache/small.mp4', (route) => route.fulfill({ body: 'clip' }))
  await button(page, '拍摄').click()
  await button(page, '拍短视频').click()
  await button(page, '压缩版').click()
  await expect(button(page, '播放视频')).toBeVisible()
  expect(phone.getCalls('VideoEditor.edit')).toEqual([
    { path: 'file:///cache/long.mp4', trim: { endsAt: 10_000 } },
    { path: 'file:///cache/short.mp4', transcode: { width: 640, height: 640, fps: 40 } },
  ])
})

test('the camera preview covers the area that the page reserves for it', async ({ page, phone, signIn }) => {
  await page.setViewportSize({ width: 393, height: 851 })
  await openApp(page)
  await signIn('driver')
  await expect(tab(page, '货单')).toBeVisible()
  await visit(page, 'ocr')
  await expect.poll(() => phone.getCalls('CameraPreview.start')).toHaveLength(1)
  // Phones ignore fractional heights, and the preview would fill the screen. 40% of this height is 340.4.
  expect(phone.getCalls('CameraPreview.start')[0]).toMatchObject({ x: 0, width: 393, height: 340, position: 'rear' })
})

test('the recognition of delivery tickets uses native requests, because its service blocks other origins', async ({
  page,
  phone,
  server,
  signIn,
}) => {
  const lines = ['云石建材供应站送货单', '单号:YS0520', '毛重', '4935', '皮重', '1675', '净重', '3260']
  const picture = (await page.screenshot()).toString('base64')
  Object.assign(phone.handlers, {
    'CameraPreview.capture': () => ({ value: picture }),
    'CapacitorHttp.request': ({ method }) => ({
      status: 200,
      headers: {},
      data: method === 'GET' ? { access_token: 't' } : { words_result: lines.map((words) => ({ words })) },
    }),
  } satisfies Phone['handlers'])
  await server.replace('receipts', [])
  await openApp(page)
  await signIn('materialDriver')
  await button(page, '拍照').click()
  await expect(page.getByText('请将摄像头对准平放的票单,点击拍照')).toBeVisible()
  await button(page, '拍照').click()
  await expect(page.getByText('识别成功，请查看')).toBeVisible()
  expect(phone.getCalls('CapacitorHttp.request')).toMatchObject([
    { url: expect.stringContaining('https://cloud.example/oauth/2.0/token?grant_type=client_credentials') },
    {
      url: 'https://cloud.example/rest/2.0/ocr/v1/accurate_basic?access_token=t',
      headers: { 'Content-Type': expect.stringContaining('application/x-www-form-urlencoded') },
      data: expect.stringMatching(/^image=/),
    },
  ])
})

test('a new app package is downloaded with a progress bar and opened in the installer', async ({
  page,
  phone,
  server,
  signIn,
}) => {
  await server.change('releases', 'android', { appVer: '0.1.18' })
  const files = new Set<string>()
  let continueDownload: () => void = () => undefined
  Object.assign(phone.handlers, {
    'Filesystem.stat': ({ path }) =>
      files.has(String(path)) ? { type: 'file', size: 9 } : throwPluginError('OS-PLUG-FILE-0008'),
    'Filesystem.getUri': ({ path }) => ({ uri: `file:///data/files/${path}` }),
    'Filesystem.deleteFile': ({ path }) => void files.delete(String(path)),
    'FileTransfer.downloadFile': async ({ url, path }) => {
      files.add(String(path).replace('file:///data/files/', ''))
      const progress = { type: 'download', url, bytes: 4, contentLength: 10, lengthComputable: true }
      await phone.emit('FileTransfer', 'progress', progress)
      await new Promise<void>((resolve) => (continueDownload = resolve))
      if (phone.getCalls('FileTransfer.downloadFile').length === 1) throwPluginError('OS-PLUG-FLTR-0008')
    },
  } satisfies Phone['handlers'])

  await openApp(page)
  await signIn('driver')
  await button(page, '立即下载').click()
  await expect(page.getByRole('progressbar')).toHaveAttribute('value', '40')
  continueDownload()
  await expect(page.getByText('新版本下载失败，请重试')).toBeVisible()
  expect(files).toEqual(new Set())

  await button(page, '立即下载').click()
  await expect(page.getByRole('progressbar')).toBeVisible()
  continueDownload()
  await expect
    .poll(() => phone.getCalls('FileOpener.open'))
    .toEqual([{ filePath: 'file:///data/files/kro0.1.18.apk', contentType: 'application/vnd.android.package-archive' }])
  await expect(page.getByRole('progressbar')).toBeHidden()
})

test('a hot update is downloaded, activated and announced only once', async ({
  page,
  phone,
  server,
  signIn,
  baseURL,
}) => {
  const source = `${baseURL}/screens`
  for (const { tid } of await server.records<{ tid: string }>('tenants')) {
    await server.change('tenants', tid, { updateUrl: source })
  }
  const release = '2026.12.23-10.00.00'
  const offer = { name: 'com.quarvel.kro', update: 'now', content_url: source, release, checksum: 'c', signature: 's' }
  let current: string | null = null
  let previous: string | null = null
  let next = ''
  const bundles: string[] = []
  Object.assign(phone.handlers, {
    'CapacitorHttp.get': ({ url }) => ({ status: url === `${source}/chcp.json` ? 200 : 404, data: offer }),
    'LiveUpdate.getCurrentBundle': () => ({ bundleId: current }),
    'LiveUpdate.getDownloadedBundles': () => ({ bundleIds: bundles }),
    'LiveUpdate.getBlockedBundles': () => ({ bundleIds: [] }),
    'LiveUpdate.downloadBundle': ({ bundleId }) => void bundles.push(String(bundleId)),
    'LiveUpdate.setNextBundle': ({ bundleId }) => void (next = String(bundleId)),
    'LiveUpdate.reload': () => {
      current = next
      void page.reload()
    },
    'LiveUpdate.ready': () => {
      const result = { currentBundleId: current, previousBundleId: previous, rollback: false }
      previous = current
      return result
    },
  } satisfies Phone['handlers'])

  await openApp(page)
  await signIn('driver')
  await expect(tab(page, '货单')).toBeVisible()
  const installed = page.getByText('已成功为您安装最新版本')
  await page.reload()
  await expect(installed).toBeVisible()
  expect(phone.getCalls('LiveUpdate.downloadBundle')).toEqual([
    { bundleId: release, url: `${source}/${release}.zip`, checksum: 'c', signature: 's' },
  ])
  await expect(tab(page, '货单')).toBeVisible()

  await page.reload()
  await expect(tab(page, '货单')).toBeVisible()
  await expect(installed).toBeHidden()
  expect(phone.getCalls('LiveUpdate.reload')).toHaveLength(1)
})

test('a hot update that fails to start is never confirmed', async ({ page, phone }) => {
  await page.route(/\/assets\/fullApp/, (route) => route.abort())
  const failedRequest = page.waitForEvent('requestfailed')
  await openApp(page)
  await failedRequest
  await expect(button(page, '登录')).toBeVisible()
  expect(phone.getCalls('SplashScreen.hide')).toHaveLength(1)
  expect(phone.getCalls('LiveUpdate.ready')).toEqual([])
})

test('a browser does not load code that only phones need', async ({ page, signIn }) => {
  const loaded: string[] = []
  page.on('request', (request) => loaded.push(request.url()))
  await openApp(page)
  await signIn('driver')
  await expect(tab(page, '货单')).toBeVisible()
  expect(loaded.filter((url) => /capacitor/i.test(url))).toEqual([])
})
