import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { askBeforeDiscard } from '@/app/useDraft'
import { useForm } from '../form/useForm'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { beginSession } from '@/store/session/session'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { confirmUnchanged } from './confirmUnchanged'
import { useRecord } from './useRecord'

vi.mock('@/ui/alert')
const server = useLocalServer()
useTestStore()

function getMessage(): string | undefined {
  const { visible, text } = useAppStore().getSnackBar
  return visible ? text : undefined
}

interface Task {
  state: string
  volume: number
  trucks: number
}

it.each<[response: Partial<Task> | Error, message: string | undefined]>([
  [{}, undefined],
  [{ trucks: 4 }, undefined],
  [{ volume: 50 }, '任务已变更，请核对后再提交'],
  [{ volume: 50, state: 'done' }, '状态已变更，请查看最新状态'],
  [new Error('refused'), undefined],
])('tells the user if a compared field has changed (loaded: %s, message: %s)', async (response, message) => {
  const task = shallowRef<Task>()
  const responses = [{ state: 'new', volume: 96, trucks: 3 }, response]
  async function load() {
    const next = responses.shift() ?? {}
    if (next instanceof Error) throw next
    task.value = { ...task.value, ...next } as Task
  }
  const record = effectScope().run(() => useRecord({ load, current: () => task.value }))
  if (!record) throw new Error('no record')
  await Promise.resolve()

  const getComparedFields = ({ state, volume }: Task) => ({ state, volume })
  const isStopped = message !== undefined || response instanceof Error
  expect(await confirmUnchanged(record, '任务', getComparedFields)).toBe(!isStopped)
  await expect.poll(getMessage).toBe(message)
  // The user has now seen the change and can tap again.
  expect(await confirmUnchanged(record, '任务', getComparedFields)).toBe(true)
})

it('stops the action if the record changes while the user is asked to confirm, even if the screen shows the change', async () => {
  const record = { current: { volume: 96 }, refresh: () => Promise.resolve(true) }
  const askToConfirm = () => {
    record.current = { volume: 120 }
    return Promise.resolve(true)
  }
  expect(await confirmUnchanged(record, '任务', (task) => task, askToConfirm)).toBe(false)
  await expect.poll(getMessage).toBe('任务已变更，请核对后再提交')
})

it('stops the action once if the record has been reloaded in the background and the user has not noticed the change', async () => {
  const [before, current] = [{ volume: 96 }, { volume: 960 }]
  let seen = before
  const record = {
    current,
    getSeen: () => seen,
    former: undefined,
    async refresh() {
      seen = current
      return true
    },
  }
  const confirmAction = () => confirmUnchanged(record, '任务', (task) => task)
  expect([await confirmAction(), record.former]).toEqual([false, before])
  await expect.poll(getMessage).toBe('任务已变更，请核对后再提交')
  expect([await confirmAction(), record.former]).toEqual([true, undefined])
})

it('does not report a user’s own change as a conflict if that change got no response', async () => {
  await signInAs('sale', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_signing')
  if (!order) throw new Error('there is no order to be approved')
  const [id, orders] = [order.taskID, useOrderStore()]
  await orders.fetchOrderByOID({ id })
  const screen = effectScope()
  onTestFinished(() => {
    screen.stop()
    leaveScreen()
  })
  const record = screen.run(() =>
    useRecord({ load: () => orders.fetchOrderByOID({ id }), current: () => orders.getOrderInfo }),
  )
  if (!record) throw new Error('no record')
  await record.refresh()
  const confirmAction = () =>
    confirmUnchanged(record, '订单', ({ constructionSite, slump }) => ({ constructionSite, slump }))
  const changeWithoutResponse = async (constructionSite: string) => {
    server.fail({ path: pathOf('PRD_TASK_URL'), status: 504, processed: true, times: 1 })
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), status: 503, times: 2 })
    await expect(orders.modifyOrder({ id, data: { taskID: id, constructionSite } })).rejects.toThrow()
  }
  const { constructionSite, slump } = order
  await changeWithoutResponse('3层梁')
  order.slump = 205
  expect(await confirmAction()).toBe(false)
  expect(record.former).toMatchObject({ constructionSite, slump })
  await expect.poll(getMessage).toBe('先前的提交已成功，本次未生效，请查看最新状态')
  expect(await confirmAction()).toBe(true)
  order.slump = 175
  expect(await confirmAction()).toBe(false)
  await expect.poll(getMessage).toBe('订单已变更，请核对后再提交')
})

it('stops the action if the user edits the form during the check', async () => {
  const form = effectScope().run(() => useForm({ volume: 20 }, () => ({})))
  if (!form) throw new Error('no form')
  const inputs = ['15', '150']
  const record = {
    current: { state: 'new' },
    refresh: async () => {
      form.values.volume = Number(inputs.shift() ?? form.values.volume)
      return true
    },
  }
  const confirmAction = () => confirmUnchanged(record, '任务', (task) => task)
  expect([await confirmAction(), await confirmAction()]).toEqual([false, false])
  expect(useAppStore().getSnackBar.text).toBe('任务没有提交，请核对填写内容')
  expect([await confirmAction(), form.values.volume]).toEqual([true, 150])
})

it('stops the action if the user goes back during the check, even if they then continue to fill in the form', async () => {
  vi.mocked(askUser).mockResolvedValue(false)
  const form = effectScope().run(() => useForm({ volume: 20 }, () => ({})))
  if (form) form.values.volume = 30
  let isGoingBack = true
  const record = {
    current: { state: 'new' },
    refresh: async () => !isGoingBack || askBeforeDiscard(vi.fn()),
  }
  const confirmAction = () => confirmUnchanged(record, '任务', (task) => task)
  expect([await confirmAction(), useAppStore().getSnackBar.text]).toEqual([false, '任务没有提交，请核对填写内容'])
  isGoingBack = false
  expect(await confirmAction()).toBe(true)
})

it.each([
  [true, 'new', undefined],
  [false, 'done', '任务已变更，请核对后再提交'],
])(
  'sends an action without input after the user has left: %s if the state is then "%s"',
  async (isSent, state, message) => {
    const refresh = async () => {
      leaveScreen()
      return false
    }
    const readAfterLeaving = () => Promise.resolve({ state })
    const record = { current: { state: 'new' }, refresh }
    expect(await confirmUnchanged(record, '任务', (task) => task, undefined, readAfterLeaving)).toBe(isSent)
    await expect.poll(getMessage).toBe(message)
  },
)

it('tells a user who discards their opinion during the check that the decision was not sent', async () => {
  vi.mocked(askUser).mockResolvedValue(true)
  const form = effectScope().run(() => useForm({ opinion: '' }, () => ({})))
  if (form) form.values.opinion = '数量不对'
  const refresh = async () => {
    askBeforeDiscard(leaveScreen)
    await Promise.resolve()
    return false
  }
  const record = { current: { state: 'new' }, refresh }
  const readAfterLeaving = () => Promise.resolve({ state: 'new' })
  expect(await confirmUnchanged(record, '采购单', (application) => application, undefined, readAfterLeaving)).toBe(
    false,
  )
  expect(useAppStore().getSnackBar.text).toBe('您离开时采购单还在核对，没有提交')
})

it('does not send an approval in the name of another user who has signed in during the check', async () => {
  const refresh = async () => {
    beginSession()
    return false
  }
  const record = { current: { state: 'new' }, refresh }
  const readAfterLeaving = () => Promise.resolve({ state: 'new' })
  const result = confirmUnchanged(record, '任务', (task) => task, undefined, readAfterLeaving)
  await expect(result).rejects.toBeInstanceOf(Abandoned)
})

it.each([
  ['succeeds', () => Promise.resolve(true)],
  ['is abandoned', () => Promise.reject(new Abandoned())],
])(
  'tells a user who leaves the screen during the check that nothing was sent, even if the check %s',
  async (_, reload) => {
    const current = { state: 'new' }
    const refresh = () => {
      leaveScreen()
      return reload()
    }
    expect(await confirmUnchanged({ current, refresh }, '任务', (task) => task).catch(() => false)).toBe(false)
    expect(useAppStore().getSnackBar.text).toBe('您离开时任务还在核对，没有提交')
  },
)

it.each([
  [true, '您离开时任务还在核对，没有提交'],
  [false, undefined],
])(
  'says that nothing was sent if the user leaves during the question, unless they decline (answer: %s, message: %s)',
  async (answer, message) => {
    const record = { current: { state: 'new' }, refresh: () => Promise.resolve(true) }
    const askToConfirm = async () => {
      leaveScreen()
      return answer
    }
    const result = confirmUnchanged(record, '任务', (task) => task, askToConfirm).catch(() => false)
    expect([await result, getMessage()]).toEqual([false, message])
  },
)
