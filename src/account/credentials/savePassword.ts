import { MessageCatalogue } from '@/config/messages'
import { useLoginStore } from '@/store/modules/login'
import type { NewPassword } from '@/store/records/account'
import { RequestError } from '@/store/requests/requestError'
import { wordTransport } from '@/store/requests/tips'
import { showAlert } from '@/util/alert'

/** Sends a new password and returns how it went; if the server refused it, the user has been told why. */
export async function savePassword(data: NewPassword): Promise<'saved' | 'refused' | 'code refused'> {
  const login = useLoginStore()
  try {
    await login.updateUserPwd({ id: login.getUserId, data })
    return 'saved'
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const reason = reasonOf(error)
    const message = error.isUnanswered
      ? '没有收到回复，密码可能已经修改，请再次提交'
      : `密码修改失败${reason && `原因：${reason}`}`
    showAlert({ title: '设置新密码', message, kind: 'error', closesAfter: 3000 })
    return error.serverMessage.startsWith('verification code') ? 'code refused' : 'refused'
  }
}

function reasonOf(error: RequestError): string {
  const entry = wordTransport(error) ?? MessageCatalogue[error.prefix + error.serverMessage]
  return entry?.text.cn ?? error.serverMessage
}
