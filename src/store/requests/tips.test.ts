import { describe, expect, it } from 'vitest'
import { useShell } from '@/testing/shell'
import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import { useAppStore } from '../modules/app'
import { RequestError } from './request'
import { showTips, formatTip, type TipInfo } from './tips'

const opened = useShell()

function refusal(prefix: string, message: string | undefined, status = 400, statusText = ''): RequestError {
  const data = message === undefined ? ('' as const) : { message }
  return new RequestError(`Request failed with status code ${status}`, prefix, { status, statusText, data })
}

const UNKNOWN = '服务器访问异常！未知错误类型！'

const cases: [string, TipInfo, string | undefined][] = [
  ['an exact entry', refusal('login:', 'incorrect Username or Password'), '手机号或密码错误'],
  ['an entry that the message begins with', refusal('login:', 'unlock code error 3'), '解锁码错误 3'],
  ['a message under a bare prefix', refusal('order:', 'access denied for you'), '服务端处理出错access denied for you'],
  ['the answer that stays silent', refusal('ordersequences:', 'order sequence not found'), undefined],
  ['a message that nobody knows', refusal('car:', 'flat tyre'), 'flat tyre'],
  ['a refusal without a word', refusal('car:', undefined), UNKNOWN],
  ['a refusal without a word under a bare prefix', refusal('order:', ''), '服务端处理出错'],
  ['a refusal without a word where only its words would say something', refusal('message:', ''), UNKNOWN],
  ['a failure without a word there', refusal('message:', '', 500), '未能解析的错误'],
  ['a forbidden address', refusal('order:', undefined, 403, 'Forbidden'), '没有权限'],
  ['a forbidden address over HTTP/2', refusal('car:', undefined, 403), '没有权限'],
  ['a server that is down', refusal('order:', 'anything', 502), '服务器访问异常'],
  ['a server that its gateway gave up on', refusal('order:', '', 504), '服务器访问异常'],
  ['a server that is slow', new RequestError('timeout of 10000ms exceeded', 'login:'), '连接服务器超时(10s)'],
  ['a server that is slower still', new RequestError('timeout of 60000ms exceeded', 'order:'), '连接服务器超时(60s)'],
  ['a failure without an answer', new RequestError('canceled', 'order:'), '未能解析的错误'],
  ['a local tip', { type: 'localError', prefix: 'router:', text: 'change page abnormally' }, '请不要非正常切换页面'],
  ['a local tip without an entry', { type: 'warning', prefix: 'router:', text: 'lost' }, '未能解析的错误'],
]

describe('a tip', () => {
  it.each(cases)('has the right text for %s', (_, tip, text) => {
    expect(formatTip(tip)?.text).toBe(text)
  })

  it('for a connection lost during startup opens the network error screen and keeps the last refusal in storage', () => {
    showTips(AppBus.vm, refusal('login:', 'the user account has been locked'))
    AppBus.vm.openRoute('root')
    showTips(undefined, new RequestError('Network Error', 'order:'))
    expect(opened).toEqual(['root', 'networkerror'])
    expect(useAppStore().getSnackBar).toMatchObject({ text: '网络异常,请检查网络', visible: true })
    expect(LocalStore.get('isUnlockCode')).toBe('the user account has been locked')
  })
})
