import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroOrderReport from './KroOrderReport.vue'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it.each([
  ['a request', 'pts_opening', 'pts_suspending', '暂停供应', '施工异常', []],
  ['a cause', 'pts_progressing', 'pts_opening', '取消订单', '订单重复申报', ['取消订单']],
] as const)(
  'deselects %s that is no longer offered after the state of the order has changed, and tells the user',
  async (_, state, newState, request, cause, remaining) => {
    registerEvents(StepRegistry)
    await signInAs('customer', server)
    const order = server.world.orders.rows.find((one) => one.state === state)
    if (!order) throw new Error(`no order is in the state ${state}`)
    useOrderStore().setOrderOID(order)
    await useOrderStore().fetchOrderByOID({ id: order.taskID })

    order.state = newState
    const page = mount(KroOrderReport)
    const findChoice = (name: string) => page.findAll('button').find((button) => button.text() === name)
    // The user chooses while the order is still loading.
    await findChoice(request)?.trigger('click')
    await findChoice(cause)?.trigger('click')
    await expect.poll(() => findChoice(cause)).toBeUndefined()
    expect(page.findAll('[aria-pressed=true]').map((choice) => choice.text())).toEqual(remaining)
    expect(useAppStore().getSnackBar.text).toBe('填写内容已变更，请核对后再提交')

    await useAppStore()
      .getBottomBtn.find(({ title }) => title === '发送')
      ?.func?.(undefined)
    await flushPromises()
    expect(page.text()).toContain('以上未选, 其他说明不能为空')
    expect(server.requests().filter(({ method }) => method !== 'GET')).toEqual([])
    page.unmount()
  },
)
