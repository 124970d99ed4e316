import { MessageCatalogue } from '@/config/messages'
import { useLoginStore } from '@/store/modules/login'
import { RequestError } from '@/store/requests/requestError'
import { wordTransport } from '@/store/requests/tips'
import { showAlert } from '@/util/alert'

interface NewPassword {
  password: string
  unlockCode: string
  /** The user proves himself by either the old password or a code. */
  oldPassword?: string
  vcode?: string
}

/** Sends a new password and returns how it went; if the server refused it, the user has been told why. */
export async function savePassword(data: NewPassword): Promise<'saved' | 'refused' | 'code refused'> {
  const login = useLoginStore()
  try {
    await login.updateUserPwd({ id: login.getUserId, data })
    return 'saved'
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const reason = reasonOf(error)
    const message = `密码修改失败${reason && `原因：${reason}`}`
    showAlert({ title: '设置新密码', message, kind: 'error', closesAfter: 3000 })
    return error.serverMessage.startsWith('verification code') ? 'code refused' : 'refused'
  }
}

function reasonOf(error: RequestError): string {
  const entry = wordTransport(error) ?? MessageCatalogue[error.prefix + error.serverMessage]
  return entry?.text.cn ?? error.serverMessage
}
