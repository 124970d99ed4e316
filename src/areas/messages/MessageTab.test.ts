import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { requestAlteration, resolveAlteration } from '@devserver/world/logic/alterations'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import type { Attachment } from '@/store/records/file'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { messageLists } from './messageLists'
import MessageTab from './MessageTab.vue'

vi.mock('@/ui/alert')
useTestStore()
const server = useLocalServer()

it('keeps a video open when a new message arrives, and shows a message only once if it moves to the next page', async () => {
  const { id } = await signInAs('driver', server)
  const { messages } = server.world
  const template = messages.rows.find(({ receiverID }) => receiverID === id)
  if (!template) throw new Error('the driver has no message')
  messages.clear()
  const receive = (hour: number, attachments: Attachment[]) => {
    const createTime = `2024-05-20T${hour}:00:00+08:00`
    messages.add({ ...template, taskMsgID: messages.newID(), title: `${hour}点`, createTime, attachments })
  }
  for (let hour = 10; hour <= 21; hour += 1) receive(hour, [{ name: '', type: 'video', uri: 'clip.mp4' }])

  const page = mount(MessageTab, { props: { source: messageLists().systemmsg } })
  onTestFinished(() => page.unmount())
  const getTitles = () => page.findAll('h2').map((title) => parseInt(title.text()))
  await expect.poll(getTitles).toEqual([21, 20, 19, 18, 17, 16, 15, 14, 13, 12])
  await page.get('[aria-label=播放视频]').trigger('click')

  receive(22, [])
  page.getComponent({ name: 'ListPage' }).props('list').loadMore()
  await expect.poll(getTitles).toEqual([21, 20, 19, 18, 17, 16, 15, 14, 13, 12, 11, 10])
  await page.vm.refresh()
  expect(getTitles()).toEqual([22, 21, 20, 19, 18, 17, 16, 15, 14, 13])
  expect(document.querySelector('[aria-label=视频]')).not.toBeNull()
})

it.each(['systemmsg', 'report', 'subscription'] as const)(
  'loads new rows of the list %s as soon as the user scrolls back to its top',
  async (name) => {
    const { id } = await signInAs('scheduler', server)
    const { messages } = server.world
    const [template] = messages.rows
    if (!template) throw new Error('no message')
    messages.clear()
    const type = 'report_apply_cancel'
    const category = name === 'systemmsg' ? 'ptmcr_message' : 'ptmcr_report'
    const receive = (title: string) => {
      const taskMsgID = messages.newID()
      messages.add({
        ...template,
        taskMsgID,
        title,
        type,
        category,
        receiverID: id,
        senderID: id,
        roleGroup: undefined,
      })
    }
    receive('旧消息')
    const page = mount(MessageTab, { props: { source: messageLists()[name] }, attachTo: document.body })
    onTestFinished(() => page.unmount())
    await expect.poll(() => page.text()).toContain('旧消息')

    const scroller = page.get('.scroll-container')
    const scrollTo = async (top: number) => {
      scroller.element.scrollTop = top
      await scroller.trigger('scroll')
    }
    await scrollTo(200)
    receive('新消息')
    await scrollTo(0)
    await expect.poll(() => page.text()).toContain('新消息')
  },
)

it('removes the button to withdraw a change request if the server refuses because the plant has decided', async () => {
  registerEvents(StepRegistry)
  vi.mocked(askUser).mockResolvedValue(true)
  const { id } = await signInAs('customer', server)
  const { world } = server
  const customer = world.users.rows.find((user) => user.id === id)
  const dispatcher = world.users.rows.find((user) => user.id !== id)
  const order = world.orders.rows.find(({ state }) => state === 'pts_progressing')
  if (!customer || !dispatcher || !order) throw new Error('no record')
  world.messages.clear()
  const alteration = requestAlteration(world, customer, order, { changes: '{"ca":50}', remark: '' })

  const page = mount(MessageTab, { props: { source: messageLists().report } })
  onTestFinished(() => page.unmount())
  await expect.poll(() => page.text()).toContain('撤回变更')
  resolveAlteration(world, dispatcher, alteration, { processResult: 1, processRemark: '' })
  server.fail({ path: pathOf('PRD_TASK_CANCEL_CHANGE_URL'), message: 'already decided' })
  await page.get('.handle').trigger('click')
  await expect.poll(() => page.text()).toContain('已处理')
  expect(page.text()).not.toContain('撤回变更')
})
