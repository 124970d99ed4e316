import { beforeEach, describe, expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { useContractStore } from '../modules/contract'
import { useEquipmentStore } from '../modules/equipment'
import { useMessageStore } from '../modules/message'
import { RequestError } from './requestError'
import { notifyIfAlreadyApplied } from './updateRequests'
import { Cancelled, leaveScreen } from './context'

vi.mock('@/ui/alert', () => ({ askUser: vi.fn(async () => false) }))

const server = useLocalServer()
useTestStore()

describe('a create request', () => {
  const MESSAGES = '/bills/api/v1/prd-task-msg'
  const sent = () => server.requests().filter(({ method }) => method === 'POST').length
  let uploads = 0
  const report = (body: string) => {
    const attachments = [{ name: 'image.jpg', type: 'image', uri: `/files/${(uploads += 1)}` } as const]
    return useMessageStore().sendMsg({ data: { type: 'report_mixing_car_breakdown', body, attachments } })
  }

  beforeEach(async () => {
    vi.mocked(askUser).mockReset().mockResolvedValue(false)
    leaveScreen()
    await signInAs('driver', server)
  })

  it.each([504, 500])(
    'that failed with status %i and no message is repeated only if the user confirms',
    async (status) => {
      server.fail({ path: MESSAGES, message: 'out of order', times: 1 })
      await expect(report('爆胎')).rejects.toThrow()
      server.fail({ path: MESSAGES, status, processed: true, times: 1 })
      await expect(report('爆胎')).rejects.toThrow()
      expect(sent()).toBe(2)
      expect(askUser).not.toHaveBeenCalled()

      await expect(report('右后轮爆胎')).rejects.toThrow(Cancelled)
      // The user must also confirm after opening the form again and entering the same.
      leaveScreen()
      await expect(report('爆胎')).rejects.toThrow(Cancelled)
      expect(sent()).toBe(2)
      vi.mocked(askUser).mockResolvedValueOnce(true)
      await report('爆胎')
      await report('爆胎')
      expect(sent()).toBe(4)
      expect(askUser).toHaveBeenCalledTimes(3)
    },
  )

  it('without a response needs confirmation until the same request succeeds', async () => {
    server.fail({ path: MESSAGES, status: 504, processed: true, times: 3 })
    for (const body of ['爆胎', '追尾']) {
      await expect(report(body)).rejects.toThrow(RequestError)
      leaveScreen()
    }
    vi.mocked(askUser).mockResolvedValue(true)
    await expect(report('堵车')).rejects.toThrow(RequestError)
    expect(askUser).not.toHaveBeenCalled()
    await report('堵车两小时')
    await report('道路畅通')
    expect(askUser).toHaveBeenCalledTimes(1)
    for (const body of ['爆胎', '追尾', '堵车']) await report(body)
    expect(askUser).toHaveBeenCalledTimes(4)
  })

  it('needs confirmation while an identical one is still in flight', async () => {
    server.fail({ path: MESSAGES, delay: 50, times: 1 })
    const first = report('爆胎')
    leaveScreen()
    await expect(report('爆胎')).rejects.toThrow(Cancelled)
    await first
    await report('爆胎')
    expect(askUser).toHaveBeenCalledTimes(1)
  })

  function createRepair(maintainPart: string, deviceMaintainNo = 'W7') {
    const deviceSid = server.world.devices.rows[0]?.sid ?? ''
    const request = { deviceSid, maintainType: 'edmmt_wastage', maintainPart, remark: null } as const
    return useEquipmentStore().createRepairTask({ data: { deviceMaintainNo, ...request, materialList: [] } })
  }

  it('succeeds if the same record already exists', async () => {
    await signInAs('equipment', server)
    await createRepair('托辊')
    await createRepair('托辊')
    await expect(createRepair('电机')).rejects.toThrow('送修单号重复')
  })

  it('that was applied is recognized when back online, even after a failed attempt with edited input', async () => {
    await signInAs('equipment', server)
    server.fail({ path: pathOf('PQE_QUERY_MAINTAIN_LIST_URL'), status: 503, times: 2 })
    server.fail({ path: pathOf('PQE_CREATE_MAINTAIN_URL'), status: 504, times: 2 })
    server.fail({ path: pathOf('PQE_CREATE_MAINTAIN_URL'), status: 504, processed: true, times: 1 })
    await expect(createRepair('托辊')).rejects.toThrow(RequestError)
    await expect(createRepair('托辊', 'W8')).rejects.toThrow(RequestError)
    expect([await notifyIfAlreadyApplied(), await notifyIfAlreadyApplied()]).toEqual([true, false])
  })

  it('without a response still needs confirmation after a repeat was refused with status 200', async () => {
    const path = pathOf('PQE_CONTRACT_CREATE_TEMP_URL')
    const create = () =>
      useContractStore().createTempContract({ data: { customerName: '湘湖', projectName: '泵站', distance: 3 } })
    server.fail({ path, status: 504, processed: true, times: 1 })
    await expect(create()).rejects.toThrow(RequestError)
    vi.mocked(askUser).mockResolvedValueOnce(true)
    server.fail({ path, status: 200, times: 1 })
    await expect(create()).rejects.toThrow('未知错误')
    await expect(create()).rejects.toThrow(Cancelled)
  })
})
