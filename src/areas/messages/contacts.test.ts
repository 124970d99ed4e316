import { expect, test } from 'vitest'
import { othersByName, getConversationSubject } from './contacts'

const peer = (userName: string) => ({ userName, userID: `usr${userName}`, userAccount: '' })

test('sorts the people of an order by name and leaves out the user', () => {
  const peers = ['站长', 'Driver', '李大勇', 'abc'].map(peer)
  expect(othersByName(peers, '李大勇').map(({ userName }) => userName)).toEqual(['abc', 'Driver', '站长'])
})

test('the subject of a conversation has the IDs of its waybill and order', () => {
  expect(getConversationSubject({ taskDetailID: 'w', taskID: 'o', taskDetailNo: 'F7' })).toEqual({
    id: 'w',
    taskID: 'o',
    taskNo: '',
    taskDetailNo: 'F7',
  })
  expect(getConversationSubject(null)).toEqual({ id: '', taskID: '', taskNo: '', taskDetailNo: '' })
})
