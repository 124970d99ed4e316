import { expect, test } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { ensureCameraAccess } from './ensureCameraAccess'

useTestStore()

test.each([
  ['Android', '0.1.7', false],
  ['Android', '0.1.8', true],
  ['iOS', '0.1.7', true],
] as const)('on %s with app version %s, resolves to %s', async (platform, version, isReady) => {
  usePhone({ platform, version })
  expect(await ensureCameraAccess()).toBe(isReady)
  expect(useAppStore().getSnackBar.text === '请更新到最新版本').toBe(!isReady)
  expect(LocalStore.get('AppVersion')).toBe(version)
})
