import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useUpdateStore } from './update'

const server = useLocalServer()
useTestStore()

it.each([
  ['a path on the file service', [{ name: 'a', uri: '/fs/a.apk' }], `${ApiEndpoints.FS_BASE_URL}/fs/a.apk`],
  ['a full URL', [{ name: 'a', uri: 'HTTPS://files.example/a.apk' }], 'HTTPS://files.example/a.apk'],
  ['an empty list of packages', [], null],
  ['no list of packages', undefined, null],
])('returns the download URL of a release with %s', async (_, attachments, url) => {
  const update = useUpdateStore()
  expect(update.getAppDownloadUrl).toBeNull()
  await signInAs('driver', server)
  Object.assign(server.world.releases.find('android') ?? {}, { attachments })

  await update.checkAndroidAppVersion()
  expect(update.getAppDownloadUrl).toBe(url)
})
