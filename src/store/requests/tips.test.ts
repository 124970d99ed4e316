import { describe, expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { AppBus } from '../appBus'
import { useAppStore } from '../modules/app'
import { RequestError } from './requestError'
import { showTips, formatTip, type TipInfo } from './tips'

const opened = useTestStore()

function refusal(prefix: string, message: string | undefined, status = 400, statusText = ''): RequestError {
  const data = message === undefined ? ('' as const) : { message }
  return new RequestError(`Request failed with status code ${status}`, prefix, { status, statusText, data })
}

const UNKNOWN = '服务器访问异常！未知错误类型！'

const cases: [string, TipInfo, string | undefined][] = [
  ['a message that is in the catalogue', refusal('login:', 'incorrect Username or Password'), '手机号或密码错误'],
  ['a message that begins with a text from the catalogue', refusal('login:', 'unlock code error 3'), '解锁码错误 3'],
  [
    'a message that is not in the catalogue, if its prefix is',
    refusal('order:', 'access denied for you'),
    '服务端处理出错access denied for you',
  ],
  [
    'an order without a sequence, for which no message is shown',
    refusal('ordersequences:', 'order sequence not found'),
    undefined,
  ],
  ['an unknown message', refusal('car:', 'flat tyre'), 'flat tyre'],
  ['a refusal without a message', refusal('car:', undefined), UNKNOWN],
  ['a refusal without a message, if its prefix is in the catalogue', refusal('order:', ''), '服务端处理出错'],
  ['a refusal without a message, if the catalogue text ends with a colon', refusal('message:', ''), UNKNOWN],
  [
    'a server error without a message, if the catalogue text ends with a colon',
    refusal('message:', '', 500),
    '未能解析的错误',
  ],
  ['status 403', refusal('order:', undefined, 403, 'Forbidden'), '没有权限'],
  ['status 403 over HTTP/2, without a status text', refusal('car:', undefined, 403), '没有权限'],
  ['status 502', refusal('order:', 'anything', 502), '服务器访问异常'],
  ['status 504', refusal('order:', '', 504), '服务器访问异常'],
  ['a timeout of 10 seconds', new RequestError('timeout of 10000ms exceeded', 'login:'), '连接服务器超时(10s)'],
  ['a timeout of 60 seconds', new RequestError('timeout of 60000ms exceeded', 'order:'), '连接服务器超时(60s)'],
  ['a failure without a response', new RequestError('canceled', 'order:'), '未能解析的错误'],
  ['a local tip', { type: 'localError', prefix: 'router:', text: 'change page abnormally' }, '请不要非正常切换页面'],
  ['a local tip that is not in the catalogue', { type: 'warning', prefix: 'router:', text: 'lost' }, '未能解析的错误'],
]

describe('a tip', () => {
  it.each(cases)('has the right text for %s', (_, tip, text) => {
    expect(formatTip(tip)?.text).toBe(text)
  })

  it('for a connection lost during startup opens the network error screen and keeps the stored refusal message', () => {
    showTips(AppBus.vm, refusal('login:', 'the user account has been locked'))
    AppBus.vm.openRoute('root')
    showTips(undefined, new RequestError('Network Error', 'order:'))
    expect(opened).toEqual(['root', 'networkerror'])
    expect(useAppStore().getSnackBar).toMatchObject({ text: '网络异常,请检查网络', visible: true })
    expect(LocalStore.get('isUnlockCode')).toBe('the user account has been locked')
  })
})
