import { expect, it } from 'vitest'
import { getCallableContacts } from './contacts'

it('lists people with the same phone number once: at the position of the first, with the name of the last', () => {
  const people = [
    { name: '张三', role: '施工经理', mobileNo: '1' },
    { name: '李四', role: '施工员', mobileNo: '2' },
    { name: '王五', role: '施工员', mobileNo: '' },
    { name: '张工', role: '施工员', mobileNo: '1' },
  ]
  expect(getCallableContacts(people).map(({ name }) => name)).toEqual(['张工', '李四'])
})
