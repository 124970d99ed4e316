import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { useAppStore } from '../modules/app'
import { useContractStore } from '../modules/contract'
import { useEquipmentStore } from '../modules/equipment'
import { useMessageStore } from '../modules/message'
import { useOrderStore } from '../modules/order'
import { useTaskplanStore } from '../modules/taskplan'
import { CONFIRM_RESEND, restoreUnconfirmedCreates } from './createRequests'
import { RequestError } from './requestError'
import { notifyIfAlreadyApplied } from './updateRequests'
import { Cancelled, leaveScreen } from './context'

vi.mock('@/ui/alert', () => ({ askUser: vi.fn(async () => false) }))

const HOUR_MS = 3_600_000

const server = useLocalServer()
useTestStore()

describe('a create request', () => {
  // The server's clock follows the phone's, which only moves forward.
  beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }))
  afterAll(() => void vi.useRealTimers())
  const MESSAGES = '/bills/api/v1/prd-task-msg'
  const sent = () => server.requests().filter(({ method }) => method === 'POST').length
  const passHour = (count = 1) => vi.setSystemTime(Date.now() + count * HOUR_MS)
  let uploads = 0
  /** Each test reports about another waybill, because the app remembers the requests of earlier tests. */
  let subtaskID = ''
  const report = (body: string) => {
    const attachments = [{ name: 'image.jpg', type: 'image', uri: `/files/${(uploads += 1)}` } as const]
    return useMessageStore().sendMsg({ data: { type: 'report_mixing_car_breakdown', body, attachments, subtaskID } })
  }

  beforeEach(async () => {
    vi.mocked(askUser).mockReset().mockResolvedValue(false)
    leaveScreen()
    passHour()
    subtaskID = `waybill${Date.now()}`
    await signInAs('driver', server)
  })
  const REPORTS = pathOf('PRD_TASK_MSG_USER_REPORT_URL')
  const hideReports = () => server.fail({ path: REPORTS, status: 503 })

  it.each([504, 500])(
    'that failed with status %i and no message is repeated only if the user confirms, because its record cannot be looked up',
    async (status) => {
      hideReports()
      server.fail({ path: MESSAGES, writesOnly: true, message: 'out of order', times: 1 })
      await expect(report('爆胎')).rejects.toThrow()
      server.fail({ path: MESSAGES, writesOnly: true, status, processed: true, times: 1 })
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
    hideReports()
    server.fail({ path: MESSAGES, writesOnly: true, status: 504, processed: true, times: 3 })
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
    expect(askUser).toHaveBeenCalledTimes(3)
  })

  it('needs confirmation while an identical one is still in flight', async () => {
    server.fail({ path: MESSAGES, writesOnly: true, delay: 50, times: 1 })
    const first = report('爆胎')
    leaveScreen()
    await expect(report('爆胎')).rejects.toThrow(Cancelled)
    await first
    await report('爆胎')
    expect(askUser).toHaveBeenCalledTimes(1)
  })

  it('needs confirmation while an identical one waits for the lookup of an earlier attempt', async () => {
    server.fail({ path: MESSAGES, method: 'POST', lost: true, times: 1 })
    server.fail({ path: REPORTS, lost: true, times: 2 })
    await expect(report('爆胎')).rejects.toThrow('Network Error')
    server.fail({ path: REPORTS, delay: 50, times: 2 })
    server.fail({ path: MESSAGES, method: 'POST', delay: 100, times: 1 })
    const retry = report('爆胎')
    leaveScreen()
    await expect(report('爆胎')).rejects.toThrow(Cancelled)
    await retry
    expect(sent()).toBe(2)
  })

  const window = { etCustomerBegin: '2026-06-01T08:00:00+08:00', etCustomerEnd: '2026-06-01T12:00:00+08:00' }
  const booking = { constructionSite: '3层梁', strengthNo: 'C30', estimatedVolume: 30 }
  const getOrder = () => server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
  const kinds = [
    {
      name: 'an order',
      role: 'sale',
      endpoint: 'PRD_TASK_SEQUENCE_URL',
      list: 'PRD_TASK_QUERY_URL',
      rows: () => server.world.orders.rows,
      cancelled: { state: 'pts_cancelled' },
      description: '一 30方。如需修改，请在订单中修改',
      create: (constructionSite: string) => {
        const tasks = [{ ...booking, constructionSite, contractID: getOrder()?.contractID }]
        return useOrderStore().createOrderSequences({ data: { tasks, ...window } })
      },
    },
    {
      name: 'a plan',
      role: 'sale',
      endpoint: 'TASKS_BATCH_PLAN_URL',
      list: 'TASKS_BATCH_PLAN_URL',
      rows: () => server.world.batchPlans.rows,
      cancelled: undefined,
      description: '一 30方。如需修改，请先删除该计划',
      create: (constructionSite: string) => {
        const prdTask = { ...booking, constructionSite, contractID: getOrder()?.contractID }
        return useTaskplanStore().createOrderSchedule({ data: { prdTask, ...window } })
      },
    },
    {
      name: 'a report',
      role: 'driver',
      endpoint: 'PRD_TASK_MSG_URL',
      list: 'PRD_TASK_MSG_USER_REPORT_URL',
      rows: () => server.world.messages.rows.filter(({ category }) => category === 'ptmcr_report'),
      cancelled: { state: 'ptms_cancelled' },
      description: '搅拌车故障回报 一。如需修改，请先在消息中撤销反馈',
      create: (body: string) => report(body),
    },
  ] as const

  it.each(kinds)('finds $name that was created without a response', async (kind) => {
    const { role, endpoint, list, rows, create, cancelled, description } = kind
    await signInAs(role, server)
    const loseResponse = (processed: boolean) =>
      server.fail({ path: pathOf(endpoint), method: 'POST', lost: true, times: 1, processed })
    const loseLookup = () => server.fail({ path: pathOf(list), method: 'GET', lost: true, times: 2 })
    const before = rows().length
    const countCreated = () => rows().length - before
    await useMessageStore().fetchHistoryForRefresh({ data: { limit: 1, sort: '-createTime' } })
    passHour()
    loseResponse(true)
    await create('一')
    expect(countCreated()).toBe(1)

    // The same record exists already, but the user wants another one.
    passHour()
    loseResponse(false)
    await expect(create('一')).rejects.toThrow('Network Error')
    await create('一')
    expect(countCreated()).toBe(2)

    // The connection is lost after the request has arrived. Once it is back, the retry finds the record.
    passHour()
    loseResponse(true)
    loseLookup()
    await expect(create('一')).rejects.toThrow('Network Error')
    loseLookup()
    await expect(create('一')).rejects.toThrow('Network Error')
    expect(askUser).not.toHaveBeenCalled()
    await expect(create('二')).rejects.toThrow(Cancelled)
    expect(askUser).toHaveBeenCalledWith('提示', expect.stringContaining(description), expect.anything())
    await create('一')
    expect(countCreated()).toBe(3)
    expect(askUser).toHaveBeenCalledTimes(1)

    if (!cancelled) return
    passHour()
    loseResponse(true)
    loseLookup()
    await expect(create('一')).rejects.toThrow('Network Error')
    Object.assign(rows().at(-1) ?? {}, cancelled)
    await create('一')
    expect(countCreated()).toBe(5)
    expect(askUser).toHaveBeenCalledTimes(1)
  })

  it('counts as a new one some time after the same was created without a response', async () => {
    server.fail({ path: MESSAGES, method: 'POST', lost: true, times: 1, processed: true })
    server.fail({ path: REPORTS, lost: true, times: 2 })
    await expect(report('爆胎')).rejects.toThrow('Network Error')
    passHour(3)
    vi.mocked(askUser).mockResolvedValueOnce(true)
    await report('爆胎')
    expect(askUser).toHaveBeenCalledWith(
      '提示',
      expect.stringMatching(/上次提交已经成功：.* 搅拌车故障回报 爆胎/),
      expect.anything(),
    )
    expect(sent()).toBe(2)
  })

  it('tells a user who leaves during the lookup what they have already created', async () => {
    server.fail({ path: MESSAGES, method: 'POST', lost: true, times: 1, processed: true })
    server.fail({ path: REPORTS, lost: true, times: 2 })
    await expect(report('爆胎')).rejects.toThrow('Network Error')
    server.fail({ path: REPORTS, delay: 50, times: 1 })
    const second = report('右后轮爆胎')
    leaveScreen()
    await expect(second).rejects.toThrow(Cancelled)
    expect(useAppStore().getSnackBar.text).toMatch(/上次提交已经成功：.* 搅拌车故障回报 爆胎/)
  })

  it.each([
    ['the user has sent the same from another phone', '可能已经成功', { taskMsgID: 'other' }, -HOUR_MS, {}],
    ['another user may have changed the new record', '可能已经成功', { taskMsgID: 'new', body: '前轮爆胎' }, 1000, {}],
    ['the service may still be working on it', CONFIRM_RESEND, undefined, 0, { lost: undefined, status: 504 }],
  ])('needs confirmation if %s', async (_, question, record, age, fault) => {
    await report('爆胎')
    const row = server.world.messages.rows.filter(({ category }) => category === 'ptmcr_report').at(-1)
    passHour(2)
    // The phone's clock is five minutes fast.
    server.world.clock.advance(-300_000)
    server.fail({ path: MESSAGES, method: 'POST', lost: true, times: 1, ...fault })
    await expect(report('爆胎')).rejects.toThrow(RequestError)
    if (row && record) server.world.messages.add({ ...row, ...record, createTime: server.world.clock.text(age) })
    await expect(report('爆胎')).rejects.toThrow(Cancelled)
    expect(askUser).toHaveBeenCalledWith('提示', expect.stringContaining(question), expect.anything())
  })

  it('needs confirmation after a restart if it was in flight, because its record may appear later', async () => {
    const body = JSON.stringify({ subtaskID })
    const now = Date.now()
    const attempt = { url: ApiEndpoints.PRD_TASK_MSG_URL, body, screen: 0, latestCreateTime: now, sentAt: now }
    restoreUnconfirmedCreates([{ ...attempt, status: 'failed' }])
    await report('漏油')
    restoreUnconfirmedCreates([{ ...attempt, status: 'inFlight' }])
    await expect(report('漏油')).rejects.toThrow(Cancelled)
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

  it('without a response needs only one confirmation, even if a repeat was refused with status 200', async () => {
    const path = pathOf('PQE_CONTRACT_CREATE_TEMP_URL')
    const create = () =>
      useContractStore().createTempContract({ data: { customerName: '湘湖', projectName: '泵站', distance: 3 } })
    server.fail({ path, status: 504, processed: true, times: 1 })
    await expect(create()).rejects.toThrow(RequestError)
    vi.mocked(askUser).mockResolvedValueOnce(true)
    server.fail({ path, status: 200, times: 1 })
    await expect(create()).rejects.toThrow('未知错误')
    await expect(create()).rejects.toThrow('合同名称已存在')
    expect(askUser).toHaveBeenCalledTimes(1)
  })
})
