import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Attachment } from '@/store/records/file'
import { signInAs, useTestStore } from '@/testing/testStore'
import { messageLists } from './messageLists'
import MessageTab from './MessageTab.vue'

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
