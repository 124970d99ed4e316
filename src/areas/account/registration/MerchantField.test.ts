import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { Abandoned } from '@/store/requests/context'
import { useTestStore } from '@/testing/testStore'
import MerchantField from './MerchantField.vue'

useTestStore()
const server = useLocalServer()
enableAutoUnmount(afterEach)

function open() {
  // A search is abandoned when the next one starts.
  const errorHandler = (error: unknown) => expect(error).toBeInstanceOf(Abandoned)
  const field = mount(MerchantField, { props: { label: '商户' }, global: { config: { errorHandler } } })
  return {
    type: (name: string) => field.get('input').setValue(name),
    suggestions: () => field.findAll('li button'),
    chosen: () => field.emitted('update:modelValue')?.at(-1)?.[0],
  }
}

it('selects the tapped merchant even if another has the same name, until the user edits the name', async () => {
  const [first, second] = server.world.tenants.rows
  if (!first || !second) throw new Error('no merchants')
  second.tenantName = first.tenantName
  const { type, suggestions, chosen } = open()
  await type(first.tenantName)
  await vi.waitFor(() => expect(suggestions()).toHaveLength(2))
  await suggestions()[0]?.trigger('click')
  expect([chosen(), suggestions()]).toEqual([{ tenantId: first.tid }, []])
  await type(`${first.tenantName}二`)
  expect(chosen()).toBeUndefined()
})

it('ignores late responses to earlier searches', async () => {
  server.fail({ path: '/user/api/v1/auth/tenants-by-keyword', delay: 60, times: 1 })
  const { type, suggestions } = open()
  await type('站')
  await type('没有这家')
  await vi.waitFor(() => expect(suggestions()).toHaveLength(1))
  await new Promise((resolve) => setTimeout(resolve, 100))
  await flushPromises()
  expect(suggestions().map((row) => row.text())).toEqual(['没有找到商户？点击手动输入'])
})
