import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from './app'
import { Cancelled } from '../requests/context'
import { getFileUrl, useFileStore } from './file'

const server = useLocalServer()
useTestStore()

const UPLOAD = '/base/api/v1/fs/upload'

function photos(...names: string[]): FormData {
  const form = new FormData()
  names.forEach((name) => form.append('file[]', new File(['picture'], name, { type: 'image/jpeg' })))
  return form
}

it('stores all files of an upload in the directory for their type', async () => {
  const file = useFileStore()
  await signInAs('driver', server)
  await file.fetchFsToken()

  const uploads = { attachments: file.putFs, receipt: file.putFsReceipt, sign: file.putFsSign }
  for (const [directory, upload] of Object.entries(uploads)) {
    const reply = await upload({ token: file.getFstoken, formdata: photos('image.jpg', 'image.jpg') })
    expect(reply.data.data).toMatchObject([{ filename: 'image.jpg' }, { filename: 'image.jpg' }])
    expect(reply.data.data[0]?.uri).toContain(`/${directory}/`)
  }
})

it('fetches a missing token only once for concurrent uploads', async () => {
  const file = useFileStore()
  await signInAs('driver', server)
  const send = () => file.putFs({ token: file.getFstoken, formdata: photos('image.jpg') })
  server.fail({ path: '/user/api/v1/auth/fstoken', lost: true, times: 2 })
  await expect(send()).rejects.toThrow('Network Error')
  server.requests().length = 0

  await Promise.all([send(), send()])
  expect(server.requests().filter(({ path }) => path.endsWith('/fstoken'))).toHaveLength(1)
})

it('renews a rejected token, and retries once if the upload gets no response', async () => {
  const file = useFileStore()
  await signInAs('driver', server)
  await file.fetchFsToken()
  server.world.fileTokens.clear()
  server.fail({ path: UPLOAD, lost: true, processed: true, times: 1 })
  const reply = await file.putFs({ token: file.getFstoken, formdata: photos('image.jpg') })
  expect(reply.data.data).toHaveLength(1)
  expect(useAppStore().snackbar.visible).toBe(false)

  server.requests().length = 0
  server.fail({ path: UPLOAD, lost: true })
  await expect(file.putFs({ token: file.getFstoken, formdata: photos('image.jpg') })).rejects.toThrow('Network Error')
  expect(server.requests()).toHaveLength(2)
  expect(useAppStore().snackbar.visible).toBe(true)
})

it('shows an error if an upload contains no file', async () => {
  const file = useFileStore()
  await signInAs('driver', server)
  await file.fetchFsToken()

  await expect(file.putFs({ token: file.getFstoken, formdata: photos() })).rejects.toThrow()
  expect(useAppStore().snackbar.text).toBe('没有找到可以上传的文件')
})

it('does not add the file-service token to URLs of other servers', () => {
  const path = '/fs/files/receipt/1.jpg'
  const url = getFileUrl(path, 'secret')
  expect(url).toBe(`${ApiEndpoints.FS_BASE_URL}${path}?token=secret`)
  expect(getFileUrl(ApiEndpoints.FS_BASE_URL + path, 'secret')).toBe(url)
  expect(getFileUrl('https://elsewhere.example/1.jpg', 'secret')).toBe('https://elsewhere.example/1.jpg')
})

it('each attempt to upload times out after a minute without progress, and stops immediately if it is aborted', async () => {
  const file = useFileStore()
  await signInAs('driver', server)
  await file.fetchFsToken()
  server.fail({ path: UPLOAD, blocked: true })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const send = (signal?: AbortSignal) => file.putFs({ token: file.getFstoken, formdata: photos('image.jpg'), signal })

  server.requests().length = 0
  const timeout = expect(send()).rejects.toThrow('timeout of 60000ms exceeded')
  await vi.advanceTimersByTimeAsync(60_000)
  await expect.poll(() => server.requests().length).toBe(2)
  await vi.advanceTimersByTimeAsync(60_000)
  await timeout

  const controller = new AbortController()
  const aborted = expect(send(controller.signal)).rejects.toThrow(Cancelled)
  controller.abort()
  await aborted
})
