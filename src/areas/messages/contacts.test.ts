import { expect, test } from 'vitest'
import { othersByName, getConversationSubject } from './contacts'

const peer = (userName: string) => ({ userName, userID: `usr${userName}`, userAccount: '' })

test('the user is not among the people of an order, who are sorted by name', () => {
  const names = ['站长', 'Driver', '李大勇', 'abc'].map(peer)
  expect(othersByName(names, '李大勇').map(({ userName }) => userName)).toEqual(['abc', 'Driver', '站长'])
})

test('a talk names its record: a waybill by its own id and by its order', () => {
  expect(getConversationSubject({ taskDetailID: 'w', taskID: 'o', taskDetailNo: 'F7' })).toEqual({
    id: 'w',
    taskID: 'o',
    taskNo: '',
    taskDetailNo: 'F7',
  })
  expect(getConversationSubject(null)).toEqual({ id: '', taskID: '', taskNo: '', taskDetailNo: '' })
})
