import { expect, it } from 'vitest'
import { LocalStore } from '@/util/localStore'
import { addNumber, loadPhoneHistory, removeNumber } from './phoneHistory'

it('keeps each number once, in the order first used, and opens closed', () => {
  const history = loadPhoneHistory()
  for (const number of ['2', '1', '2', '3']) addNumber(history, number)
  removeNumber(history, '1')
  history.visible = true
  addNumber(history, '2')
  expect(loadPhoneHistory()).toEqual({ visible: false, number: ['2', '3'] })
})

it.each(['no JSON', '["1"]', '{"visible":true}', '{"number":[1]}'])('starts anew after %s', (stored) => {
  LocalStore.set('phoneNumberHistory', stored)
  expect(loadPhoneHistory().number).toEqual([])
})
