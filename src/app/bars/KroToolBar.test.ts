import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import SuggestField from '@/common/form/SuggestField.vue'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import { TAP_BLOCK_MS } from '@/ui/blockTaps'
import { navigation, router } from '../navigation'
import KroToolBar from './KroToolBar.vue'

const opened = useTestStore()

it('enables the back arrow again if the previous screen fails to load', async () => {
  router.addRoute({ path: '/licence', component: {} })
  router.addRoute({ path: '/offline', component: () => Promise.reject(new Error('offline')) })
  await router.push('/licence')
  const app = useAppStore()
  app.setBackIcon('arrow_back')
  app.setBackDisabled(false)
  const arrow = mount(KroToolBar).get<HTMLButtonElement>('[aria-label=返回]')
  await arrow.trigger('click')
  expect(arrow.element.disabled).toBe(true)
  await router.push('/offline').catch(() => undefined)
  await vi.waitFor(() => expect(arrow.element.disabled).toBe(false))
})

it('the back arrow keeps its special route if a screen fails to load', async () => {
  router.addRoute({ path: '/chat', component: {} })
  router.addRoute({ path: '/broken', component: () => Promise.reject(new Error('offline')) })
  await router.push('/chat')
  const app = useAppStore()
  app.setBackIcon('arrow_back')
  app.setBackDisabled(false)
  app.setBackSpecialRoute('messagebox')
  const arrow = mount(KroToolBar).get('[aria-label=返回]')
  // First, another link of the screen fails to load, then the screen to which the arrow leads.
  for (const taps of [1, 2]) {
    await router.push('/broken').catch(() => undefined)
    await arrow.trigger('click')
    expect(opened).toEqual(Array(taps).fill('messagebox'))
  }
})

it('the back arrow closes the suggestions of a text field first', async () => {
  const goBack = vi.spyOn(navigation, 'goBack')
  const app = useAppStore()
  app.setBackIcon('arrow_back')
  app.setBackDisabled(false)
  const arrow = mount(KroToolBar, { attachTo: document.body }).get('[aria-label=返回]')
  const field = mount(SuggestField, { props: { modelValue: '', suggestions: [] }, attachTo: document.body })
  await field.get('[aria-label=选择]').trigger('click')
  await arrow.trigger('click')
  expect([field.text(), goBack.mock.calls.length]).toEqual(['', 0])
  await arrow.trigger('click')
  expect(goBack).toHaveBeenCalledOnce()
})

it('a tap that comes too soon after the menu has opened does not close it', async () => {
  const app = useAppStore()
  app.setMenuDisabled(false)
  app.setMenuItems([{ title: '历史消息', func: vi.fn() }])
  const bar = mount(KroToolBar, { attachTo: document.body })
  const page = document.body.appendChild(document.createElement('main'))
  page.className = 'content'
  const tapPage = async () => {
    // A blocked tap on an entry of the menu reaches the page below it.
    page.click()
    await nextTick()
    return bar.find('[role=menu]').exists()
  }
  vi.useFakeTimers()
  await bar.get('[aria-label=菜单]').trigger('click')
  expect(await tapPage()).toBe(true)
  vi.advanceTimersByTime(TAP_BLOCK_MS)
  expect(await tapPage()).toBe(false)
  vi.useRealTimers()
})
