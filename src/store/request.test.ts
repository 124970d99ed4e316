import { describe, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useShell } from '@/testing/shell'
import { useAppStore } from './modules/app'
import { useParamStore } from './modules/param'
import { request, RequestError } from './request'
import { resetStateStore } from './session'
import { Abandoned } from './wanted'

const server = useLocalServer()
useShell()

describe('a request', () => {
  it('that outlives its session changes nothing and tells nobody, whatever its end', async () => {
    await signInAs('scheduler', server)
    const answered = useParamStore().fetchConfig({ data: { filter: { code: ['order'], key: [] } } })
    server.fail({ path: '/base/api/v1/grades/list', status: 400, message: 'late' })
    const refused = request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    resetStateStore()

    await expect(answered).rejects.toThrow(Abandoned)
    await expect(refused).rejects.toThrow(Abandoned)
    expect(useParamStore().getConfig).toEqual([])
    expect(useAppStore().getSnackBar.visible).toBe(false)
  })

  it.each([
    ['rows', ApiEndpoints.TENANT_INFO_BY_TOKEN_URL],
    ['record', ApiEndpoints.CAR_URL],
  ] as const)('whose reply has no %s fails like a refusal', async (reads, url) => {
    await signInAs('scheduler', server)
    const reply = request({}, { url, prefix: 'car:', reads })
    await expect(reply).rejects.toThrow(RequestError)
    expect(useAppStore().getSnackBar).toMatchObject({ visible: true, text: '未能解析的错误' })
  })
})
