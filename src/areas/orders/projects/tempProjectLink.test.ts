import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroOrderChooseProjectSaleman from './KroOrderChooseProjectSaleman.vue'

enableAutoUnmount(afterEach)
const server = useLocalServer()
useTestStore()

const tap = (title: string) =>
  [...document.querySelectorAll('button')].find((button) => button.textContent.trim() === title)?.click()

it('a new contract appears in the list even if there was no response to its creation', async () => {
  await signInAs('sale', server)
  const page = mount(KroOrderChooseProjectSaleman, { attachTo: document.body })
  await expect.poll(() => page.text()).toContain('搜索结果(7)')
  tap('创建临时合同')
  const fields = () => document.querySelectorAll<HTMLInputElement>('.van-dialog input, .van-dialog textarea')
  await expect.poll(() => fields().length).toBe(3)
  const input = ['城南建筑公司', '城南公园', '7']
  fields().forEach((field, index) => {
    field.value = input[index] ?? ''
    field.dispatchEvent(new Event('input'))
  })
  server.fail({ path: pathOf('PQE_CONTRACT_CREATE_TEMP_URL'), lost: true, processed: true, times: 1 })
  tap('确认')
  await expect.poll(() => page.text()).toContain('城南公园')
  // The user still sees that the request has failed.
  expect(useAppStore().getSnackBar.visible).toBe(true)
})
