import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import SuggestField from '@/common/form/SuggestField.vue'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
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
