import { MessageCatalogue } from '@/config/messages'
import { useLoginStore } from '@/store/modules/login'
import type { NewPassword } from '@/store/records/account'
import { RequestError } from '@/store/requests/requestError'
import { findConnectionMessage } from '@/store/requests/tips'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'

/** Whose last try has got no answer, so that he may have another password by now than he thinks. */
let unconfirmedUserID: string | undefined

/** Sends a new password and returns how it went; if the server refused it, the user has been told why. */
export async function savePassword(data: NewPassword): Promise<'saved' | 'refused' | 'code refused'> {
  const login = useLoginStore()
  // What a phone sends while it is offline arrives nowhere.
  const mayArrive = navigator.onLine
  try {
    await login.updateUserPwd({ id: login.getUserId, data })
    unconfirmedUserID = undefined
    return 'saved'
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const reason = reasonOf(error)
    const failure = `密码修改失败${reason && `原因：${reason}`}`
    if (error.hasNoServiceResponse) {
      if (mayArrive) unconfirmedUserID = login.getUserId
      notify(mayArrive ? '没有收到回复，密码可能已经修改，请再次提交' : failure)
      return 'refused'
    }
    const hint = unconfirmedUserID === login.getUserId ? '，上次提交的新密码可能已经生效' : ''
    showAlert({ title: '设置新密码', message: failure + hint, kind: 'error', closesAfter: 3000 })
    return error.serverMessage.startsWith('verification code') ? 'code refused' : 'refused'
  }
}

function reasonOf(error: RequestError): string {
  const entry = findConnectionMessage(error) ?? MessageCatalogue[error.prefix + error.serverMessage]
  return entry?.text.cn ?? error.serverMessage
}
