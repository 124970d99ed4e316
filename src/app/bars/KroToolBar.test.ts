import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import { router } from '../navigation'
import KroToolBar from './KroToolBar.vue'

useTestStore()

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
