import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { DemoRole } from '@devserver/accounts'
import type { EditionName } from '@/config/editions'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useDriverStore } from '@/store/modules/driver'
import { useEdition } from '@/testing/edition'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroMyInfo from './KroMyInfo.vue'

useTestStore()
const server = useLocalServer()

it.each<[DemoRole, EditionName, 'browser' | 'Android', string]>([
  ['sale', 'tav', 'browser', '切换当前搅拌站 修改密码 电子签名已签名 货单对账 任务计划 我的申请'],
  ['driverAndCustomer', 'Boss', 'browser', '切换当前搅拌站 切换当前角色组司机端 我的车辆 修改密码 我的申请'],
  ['zel', 'zel', 'Android', '切换当前搅拌站 修改密码 版本更新检查 清理缓存 我的申请 反馈'],
])('shows the My page rows of the role %s in the %s edition on %s', async (role, edition, platform, rows) => {
  useEdition(edition)
  const { id } = await signInAs(role, server)
  Object.assign(server.world.users.find(id) ?? {}, { sign: '/sign.png' })
  useAppStore().setPlatform(platform)
  const page = mount(KroMyInfo)
  await flushPromises()
  const titles = page.findAll('button').map((row) => row.text())
  // The last two buttons are on every My page.
  expect(titles.slice(0, -2).join(' ')).toBe(rows)
  page.unmount()
})

it('updates a duty status that has changed since the driver left the home screen', async () => {
  registerEvents(StepRegistry)
  const { id } = await signInAs('driver', server)
  const { cars, waybills } = server.world
  for (const waybill of waybills.rows) if (waybill.driverID === id) waybill.state = 'ptds_completed'
  const truck = cars.rows.find(({ driverIDs }) => driverIDs.split(',').includes(id))
  for (const car of cars.rows) if (car.driverID === id) car.driverID = ''
  const { carID = '', code = '' } = truck ?? {}
  useDriverStore().setDriverFocuseMixerInfo({ carID, carNo: code, boundFlag: true, isOnDutyDriver: true })
  const page = mount(KroMyInfo)
  expect(page.text()).toContain('当班中')
  await expect.poll(() => page.text()).toContain('休班中')
  page.unmount()
})
