import { expect, test } from 'vitest'
import { getMatchError } from './match'

test.each([
  [{ error_msg: 'SUCCESS', error_code: 0, result: { score: 55 } }, undefined],
  [{ error_msg: 'SUCCESS', error_code: 0, result: { score: 54.99 } }, '匹配得分过低，下单失败'],
  [{ error_msg: 'liveness check fail', error_code: 223120, result: null }, '活体检测失败，请勿使用照片'],
  [{ error_msg: 'other', error_code: 17 }, '17 未知错误'],
  [{}, '0 未知错误'],
])('the response %o results in the message: %s', (reply, message) => expect(getMatchError(reply)).toBe(message))
