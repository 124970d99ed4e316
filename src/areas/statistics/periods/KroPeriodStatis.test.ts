import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPeriodStatis from './KroPeriodStatis.vue'

useTestStore()
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })

it('keeps the totals of the period when a reload gets no response, and removes them if another is selected', async () => {
  await signInAs('senior', server)
  const page = mount(KroPeriodStatis)
  const getTotals = () => /发货(\S+)方\S+车/.exec(page.text())?.[1]
  await expect.poll(getTotals).toMatch(/^[\d,]+$/)
  const totals = getTotals()

  server.fail({ path: '/', lost: true })
  expect(await page.getComponent({ name: 'ListPage' }).props('list').refresh()).toBe(false)
  expect(getTotals()).toBe(totals)
  await page
    .findAll('button')
    .find((button) => button.text() === '昨天')
    ?.trigger('click')
  await expect.poll(getTotals).toBe('–')
  page.unmount()
})
