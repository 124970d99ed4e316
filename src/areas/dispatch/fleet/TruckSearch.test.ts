import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished } from 'vitest'
import type { MixerCar } from '@/store/records/car'
import TruckSearch from './TruckSearch.vue'

const cars = ['12', '112', '31'].map((code) => ({ carID: code, code, state: 'scst_in' }) as MixerCar)

it('Enter selects the only match, and a tap elsewhere closes the list', async () => {
  const search = mount(TruckSearch, { props: { cars }, attachTo: document.body })
  onTestFinished(() => search.unmount())
  const getMatches = () => search.findAll('li').map((row) => row.get('b').text())
  await search.get('input').setValue('12')
  expect(getMatches()).toEqual(['12', '112'])
  await search.get('form').trigger('submit')
  expect(search.emitted('update:truck')).toBeUndefined()

  await search.get('li').trigger('pointerdown')
  expect(getMatches()).toHaveLength(2)
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await expect.poll(getMatches).toEqual([])

  await search.get('input').setValue('3')
  await search.get('form').trigger('submit')
  expect(search.emitted('update:truck')).toEqual([[cars[2]]])
  expect(getMatches()).toEqual([])
})
