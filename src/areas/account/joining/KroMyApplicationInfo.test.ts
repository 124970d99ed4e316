import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useLoginStore } from '@/store/modules/login'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroMyApplicationInfo from './KroMyApplicationInfo.vue'

useTestStore()
const server = useLocalServer()

it('asks users to sign in again if another plant has accepted them since they signed in', async () => {
  const { mobileNo, name } = await signInAs('driver', server)
  const login = useLoginStore()
  const [account, tenants] = [login.getAccountInfo, [{ tid: 'plant0001', name: '湘湖混凝土有限公司' }]]
  if (account) login.setLoginSuccess({ value: { ...account, mobileNo, tenants } })
  const decisions = { 湘湖混凝土有限公司: -1, 钱江新材搅拌站: 1 }
  for (const [tenantName, minutes] of Object.entries(decisions)) {
    const updateTime = new Date(Date.now() + minutes * 60_000).toISOString()
    const application = {
      sid: tenantName,
      tid: '',
      mobileNo,
      name,
      tenantName,
      job: '搅拌车司机',
      detail: '',
      remark: '',
    }
    server.world.registrations.add({ ...application, state: 'passed', createTime: updateTime, updateTime })
  }
  const page = mount(KroMyApplicationInfo)
  await expect.poll(() => page.findAll('article')).toHaveLength(2)
  const asking = page.findAll('article').filter((card) => card.text().includes('请重新登录后开始使用'))
  expect(asking.map((card) => card.text())).toEqual([expect.stringContaining('钱江新材搅拌站')])
  page.unmount()
})
