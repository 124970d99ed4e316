import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroKindsOfStatis from './KroKindsOfStatis.vue'
import KroStockStatis from './KroStockStatis.vue'
import KroPeriodStatis from './periods/KroPeriodStatis.vue'

useTestStore()
const server = useLocalServer()

test.each([KroKindsOfStatis, KroPeriodStatis, KroStockStatis])(
  '$__name shows and requests no statistics if the user has no right to see them',
  async (screen) => {
    await signInAs('noRights', server)
    const page = mount(screen)
    await flushPromises()
    expect(page.text()).toBe('没有权限')
    expect(server.requests()).toEqual([])
    page.unmount()
  },
)
