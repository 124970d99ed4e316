import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { expect, it, onTestFinished } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { useForm } from '../form/useForm'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { signInAs, useShell } from '@/testing/shell'
import { confirmUnchanged } from './confirmUnchanged'
import { useRecord } from './useRecord'

const server = useLocalServer()
useShell()

interface Task {
  state: string
  volume: number
  trucks: number
}

it.each<[now: Partial<Task> | Error, says: string | undefined]>([
  [{}, undefined],
  [{ trucks: 4 }, undefined],
  [{ volume: 50 }, '任务已变更，请核对后再提交'],
  [{ volume: 50, state: 'done' }, '状态已变更，请查看最新状态'],
  [new Error('refused'), undefined],
])('if the record has changed by %j since the tap, shows the message %j', async (now, says) => {
  const task = shallowRef<Task>()
  const answers = [{ state: 'new', volume: 96, trucks: 3 }, now]
  async function load() {
    const answer = answers.shift() ?? {}
    if (answer instanceof Error) throw answer
    task.value = { ...task.value, ...answer } as Task
  }
  const record = effectScope().run(() => useRecord({ load, held: () => task.value }))
  if (!record) throw new Error('no record')
  await Promise.resolve()

  const getVisibleFields = ({ state, volume }: Task) => ({ state, volume })
  const isHeldBack = says !== undefined || now instanceof Error
  expect(await confirmUnchanged(record, '任务', getVisibleFields)).toBe(!isHeldBack)
  const { visible, text } = useAppStore().getSnackBar
  expect(visible ? text : undefined).toBe(says)
  expect(await confirmUnchanged(record, '任务', getVisibleFields)).toBe(true)
})

it('stops the action if the record changes while the user is asked, even if the screen already shows the change', async () => {
  const record = { held: { volume: 96 }, refresh: () => Promise.resolve(true) }
  const agrees = () => {
    record.held = { volume: 120 }
    return Promise.resolve(true)
  }
  expect(await confirmUnchanged(record, '任务', (task) => task, agrees)).toBe(false)
  expect(useAppStore().getSnackBar.text).toBe('任务已变更，请核对后再提交')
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
    useRecord({ load: () => orders.fetchOrderByOID({ id }), held: () => orders.getOrderInfo }),
  )
  if (!record) throw new Error('no record')
  await record.refresh()
  const decide = () => confirmUnchanged(record, '订单', ({ constructionSite, slump }) => ({ constructionSite, slump }))
  const changeWithoutResponse = async (constructionSite: string) => {
    server.fail({ path: pathOf('PRD_TASK_URL'), status: 504, done: true, times: 1 })
    server.fail({ path: pathOf('PRD_TASK_QUERY_URL'), status: 503, times: 2 })
    await expect(orders.modifyOrder({ id, data: { taskID: id, constructionSite } })).rejects.toThrow()
  }
  const { constructionSite, slump } = order
  await changeWithoutResponse('3层梁')
  order.slump = 205
  expect(await decide()).toBe(false)
  expect(record.former).toMatchObject({ constructionSite, slump })
  await expect.poll(() => useAppStore().getSnackBar.text).toBe('先前的提交已成功，本次未生效，请查看最新状态')
  expect(await decide()).toBe(true)
  order.slump = 175
  expect(await decide()).toBe(false)
  expect(useAppStore().getSnackBar.text).toBe('订单已变更，请核对后再提交')
})

it('stops the action if the user edits the form during the check', async () => {
  const form = effectScope().run(() => useForm({ volume: 20 }, () => ({})))
  if (!form) throw new Error('no form')
  const typed = ['15', '150']
  const record = {
    held: { state: 'new' },
    refresh: async () => {
      form.values.volume = Number(typed.shift() ?? form.values.volume)
      return true
    },
  }
  const decide = () => confirmUnchanged(record, '任务', (task) => task)
  expect([await decide(), await decide()]).toEqual([false, false])
  expect(useAppStore().getSnackBar.text).toBe('填写内容已变更，请核对后再提交')
  expect([await decide(), form.values.volume]).toEqual([true, 150])
})

it.each([() => Promise.resolve(true), () => Promise.reject(new Abandoned())])(
  'tells a user who leaves the screen during the check that nothing was sent',
  async (read) => {
    const held = { state: 'new' }
    const refresh = () => {
      leaveScreen()
      return read()
    }
    expect(await confirmUnchanged({ held, refresh }, '任务', (task) => task).catch(() => false)).toBe(false)
    expect(useAppStore().getSnackBar.text).toBe('您离开时任务还在核对，没有提交')
  },
)

it.each([
  [true, '您离开时任务还在核对，没有提交'],
  [false, undefined],
])('if the user leaves the screen during the question and answers %s, they see the message %s', async (yes, says) => {
  const record = { held: { state: 'new' }, refresh: () => Promise.resolve(true) }
  const agrees = async () => {
    leaveScreen()
    return yes
  }
  expect(await confirmUnchanged(record, '任务', (task) => task, agrees)).toBe(false)
  const { visible, text } = useAppStore().getSnackBar
  expect(visible ? text : undefined).toBe(says)
})
