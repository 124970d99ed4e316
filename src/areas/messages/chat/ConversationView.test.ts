import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import ConversationView from './ConversationView.vue'
import type { Conversation } from './useConversation'
import { formatWaybillLink } from './waybillLink'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('shows the pouring method of a linked waybill even if the sign-in has failed to load the names', async () => {
  await signInAs('scheduler', server)
  const { orders, waybills } = server.world
  const isPumped = (taskID: string) => orders.find(taskID)?.pourWay === 'ptpw_pumping'
  const waybill = waybills.rows.find(({ state, taskID }) => state === 'ptds_delivering' && isPumped(taskID))
  if (!waybill) throw new Error('no waybill')
  const { taskDetailNo, taskDetailID: waybillID, taskID: orderID } = waybill
  const content = formatWaybillLink({ taskDetailNo, waybillID, orderID })
  const conversation = {
    messages: ref([{ seq: 1, from: 'usrA', ts: '2024-05-20T06:00:00Z', content }]),
    ownUserID: ref('usrB'),
    readUpTo: ref(0),
    isOnline: ref(true),
    isLoading: ref(false),
    isAtEnd: ref(true),
  } as unknown as Conversation
  const people = [{ userID: 'usrA', userName: '李大勇', color: 'red' }]
  const view = mount(ConversationView, { props: { conversation, people } })
  await view.get('.link').trigger('click')
  await expect.poll(() => document.querySelector('.van-dialog')?.textContent).toContain('浇筑方式：泵送')
  view.unmount()
})
