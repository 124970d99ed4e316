import { expect, it } from 'vitest'
import { getPQEReturnMsg, getPQEReturnState, type PqeEnvelope } from './pqeRequest'

it.each<[PqeEnvelope, boolean | undefined, string]>([
  [{ code: 'OK', msg: '成功', datas: { data: { code: 0, msg: '' } } }, true, '成功'],
  [{ code: 'OK', datas: { data: { code: '0' } } }, true, '未知错误'],
  [{ code: 'OK', msg: '成功', datas: { data: { code: 1, msg: '收料单已完成' } } }, false, '收料单已完成'],
  [{ code: 'OK', datas: { data: { code: '', msg: '无结果' } } }, false, '无结果'],
  [{ code: 'OK', datas: null }, undefined, '未知错误'],
  [{ code: 'FL', msg: '登录失效' }, false, '登录失效'],
  [{ code: 'FL', datas: { data: { code: 0 } } }, false, '未知错误'],
  [{ msg: '维护中' }, undefined, '维护中'],
])('reads the success and the message from both levels of the response: %j', (reply, state, message) => {
  expect(getPQEReturnState(reply)).toBe(state)
  expect(getPQEReturnMsg(reply)).toBe(message)
})
