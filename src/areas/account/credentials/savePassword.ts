import { MessageCatalogue } from '@/config/messages'
import { useLoginStore } from '@/store/modules/login'
import type { NewPassword } from '@/store/records/account'
import { RequestError } from '@/store/requests/requestError'
import { findConnectionMessage } from '@/store/requests/tips'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'

/** ID of the user whose new password may be valid already, because the request to change it got no response. */
let unconfirmedUserID: string | undefined

/** Saves a new password and returns the outcome. If it fails, the user has already been told why. */
export async function savePassword(data: NewPassword): Promise<'saved' | 'failed' | 'code refused'> {
  const login = useLoginStore()
  // A request that is sent while the device is offline can't have changed the password.
  const wasOnline = navigator.onLine
  try {
    await login.updateUserPwd({ id: login.getUserId, data })
    unconfirmedUserID = undefined
    return 'saved'
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const reason = reasonOf(error)
    const failure = `密码修改失败${reason && `原因：${reason}`}`
    if (error.hasNoServiceResponse) {
      if (wasOnline) unconfirmedUserID = login.getUserId
      notify(wasOnline ? '没有收到回复，密码可能已经修改，请再次提交' : failure)
      return 'failed'
    }
    const hint = unconfirmedUserID === login.getUserId ? '，上次提交的新密码可能已经生效' : ''
    showAlert({ title: '设置新密码', message: failure + hint, kind: 'error', closesAfter: 3000 })
    return error.serverMessage.startsWith('verification code') ? 'code refused' : 'failed'
  }
}

function reasonOf(error: RequestError): string {
  const entry = findConnectionMessage(error) ?? MessageCatalogue[error.prefix + error.serverMessage]
  return entry?.text.cn ?? error.serverMessage
}
