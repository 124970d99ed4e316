import { expect, it } from 'vitest'
import { LocalStore } from '@/util/localStore'
import { addNumber, loadPhoneHistory, removeNumber } from './phoneHistory'

it('stores each number once, in the order of first use, and loads with the list closed', () => {
  const history = loadPhoneHistory()
  for (const number of ['2', '1', '2', '3']) addNumber(history, number)
  removeNumber(history, '1')
  history.visible = true
  addNumber(history, '2')
  expect(loadPhoneHistory()).toEqual({ visible: false, number: ['2', '3'] })
})

it.each(['no JSON', '["1"]', '{"visible":true}', '{"number":[1]}'])(
  'starts with an empty history if the stored value is %s',
  (stored) => {
    LocalStore.set('phoneNumberHistory', stored)
    expect(loadPhoneHistory().number).toEqual([])
  },
)
