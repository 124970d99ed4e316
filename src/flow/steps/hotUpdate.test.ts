import { beforeEach, expect, it, vi } from 'vitest'
import { HotUpdateError } from '@/platform'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { EventNames } from '../eventNames'
import type { Flow } from '../types'
import { chcpChecVersion, funcCheckCHCPUpdate } from './hotUpdate'

useTestStore()
const SOURCE = 'https://bundles.example/plant'

beforeEach(() => useAppStore().setSnackBar({ value: { text: '' } }))

it.each([
  ['no update source', '', 'new', true, []],
  ['an update source', SOURCE, 'new', false, ['hotUpdate.fetch', 'hotUpdate.install', 'hotUpdate.restart']],
  ['an update source without new screens', SOURCE, 'none', true, ['hotUpdate.fetch']],
  ['an update source that fails', SOURCE, new HotUpdateError(-3, 'no connection'), true, ['hotUpdate.fetch']],
  ['an untrusted update source', 'http://bundles.example/plant', 'new', true, []],
] as const)(
  'installs new screens or continues with the current ones when signing in an account with %s',
  async (_, updateUrl, bundle, continues, expectedCalls) => {
    const phone = usePhone({ bundle })
    useLoginStore().setLoginSuccess({ value: { token: 't', expire: '', accountOID: '', updateUrl } })
    const id = EventNames.eCheckCHCPUpdate
    const flow: Flow = [{ id, funcName: id, params: {}, setParams: null }]
    const check = funcCheckCHCPUpdate(AppBus.vm, flow)
    expect(useAppStore().getIsShowLoading).toBe(expectedCalls.length > 0)
    await check
    expect(useAppStore().getIsShowLoading).toBe(false)
    expect(flow).toHaveLength(continues ? 0 : 1)
    expect(phone.calls.map(({ method }) => method)).toEqual(expectedCalls)
  },
)

it('signs the user out if their plant requires its own screens and these cannot be loaded', async () => {
  usePhone({ bundle: new HotUpdateError(-3, 'no connection') })
  const tenants = [{ tid: 'p1', name: '一站', appAccessablePlatform: 'BOSSAPP_LOGIN_NEW' }]
  const login = useLoginStore()
  login.setLoginSuccess({ value: { token: 't', expire: '', accountOID: '', updateUrl: SOURCE, tenants } })
  login.setUserTenantID({ value: 'p1' })
  await funcCheckCHCPUpdate(AppBus.vm)
  expect(login.getUserToken).toBeUndefined()
  expect(LocalStore.get('token')).toBeNull()
  // The code for dialogs loads when the first one opens.
  await vi.dynamicImportSettled()
  await vi.waitFor(() => expect(document.body.textContent).toContain('不能访问一站'))
})

it.each([
  [-2, '如果不能成功切换搅拌站，请重启APP，编号：-2'],
  [-16, ''],
])('shows a message if the update fails, except for code -16: code %i', async (code, text) => {
  usePhone({ bundle: new HotUpdateError(code, 'failed') })
  await chcpChecVersion(true, SOURCE)
  expect([useAppStore().getSnackBar.text, useAppStore().getIsShowLoading]).toEqual([text, false])
})
