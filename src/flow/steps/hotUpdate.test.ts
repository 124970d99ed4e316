import { beforeEach, expect, it, vi } from 'vitest'
import { HotUpdateError } from '@/platform'
import { AppBus } from '@/store/appBus'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { usePhone } from '@/testing/phone'
import { useShell } from '@/testing/shell'
import { EventNames } from '../eventNames'
import type { Flow } from '../types'
import { chcpChecVersion, funcCheckCHCPUpdate } from './hotUpdate'

useShell()
const OWN_SOURCE = 'https://bundles.example/plant'

beforeEach(() => useAppStore().setSnackBar({ value: { text: '' } }))

it.each([
  ['no source of its own', '', true, false],
  ['a source of its own', OWN_SOURCE, false, true],
  ['a source that may not be used', 'http://bundles.example/plant', true, false],
])('signing in an account with %s', async (_, updateUrl, goesOn, fetches) => {
  const phone = usePhone({ bundle: 'new' })
  useLoginStore().setLoginSuccess({ value: { token: 't', expire: '', accountOID: '', updateUrl } })
  const id = EventNames.eCheckCHCPUpdate
  const flow: Flow = [{ id, funcName: id, params: {}, setParams: null }]
  await funcCheckCHCPUpdate(AppBus.vm, flow)
  expect(flow).toHaveLength(goesOn ? 0 : 1)
  expect(useAppStore().getIsShowLoading).toBe(fetches)
  await vi.waitFor(() => expect(useAppStore().getIsShowLoading).toBe(false))
  expect(phone.calls.map(({ ability }) => ability)).toEqual(fetches ? ['hotUpdate.fetch', 'hotUpdate.install'] : [])
})

it.each([
  [-2, '如果不能成功切换搅拌站，请重启APP，编号：-2'],
  [-16, ''],
])('a bundle that fails with the code %i', async (code, text) => {
  usePhone({ bundle: new HotUpdateError(code, 'failed') })
  await chcpChecVersion(true, OWN_SOURCE)
  expect([useAppStore().getSnackBar.text, useAppStore().getIsShowLoading]).toEqual([text, false])
})
