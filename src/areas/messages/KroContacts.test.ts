import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { navigation } from '@/app/navigation'
import { useAppStore } from '@/store/modules/app'
import { useChatStore } from '@/store/modules/chat'
import { notify } from '@/store/notify'
import { useTestStore } from '@/testing/testStore'
import KroContacts from './KroContacts.vue'

vi.mock('@/store/notify')
useTestStore()

/** Renders only the rows of the list. */
const ListPage = defineComponent({
  inheritAttrs: false,
  props: { list: { type: Object, required: true } },
  setup:
    (props, { slots }) =>
    () =>
      props.list.rows.map((row: object) => slots.card?.({ row })),
})

it('does not say that a person has no chat account if they were selected after the accounts were requested', async () => {
  navigation.openRoute = vi.fn()
  const chats = useChatStore()
  vi.spyOn(chats, 'fetchConfigDtl').mockResolvedValue(undefined as never)
  chats.setConfigDtl({ value: { data: [{ config_item_value: 'driver' }] } } as never)
  const people = [{ id: 'u1' }, { id: 'u2' }]
  vi.spyOn(chats, 'fetchContactsForRefresh').mockResolvedValue({ data: people, total: 2 } as never)
  let respond: (peers: never) => void = () => undefined
  vi.spyOn(chats, 'fetchTinodeAccountByUsers').mockReturnValue(new Promise((resolve) => (respond = resolve)))

  const page = mount(KroContacts, { shallow: true, global: { stubs: { ListPage } } })
  await flushPromises()
  const [first, second] = page.findAll('input')
  await first?.setValue(true)
  useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
  await second?.setValue(true)
  respond([{ userID: 'u1', userName: '王伟' }] as never)
  await flushPromises()
  expect(navigation.openRoute).toHaveBeenCalledOnce()
  expect(notify).not.toHaveBeenCalled()
  page.unmount()
})
