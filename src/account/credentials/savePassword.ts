import { MessageCatalogue } from '@/config/messages'
import { useLoginStore } from '@/store/modules/login'
import { RequestError } from '@/store/requests/requestError'
import { wordTransport } from '@/store/requests/tips'
import { showAlert } from '@/util/alert'

interface NewPassword {
  password: string
  unlockCode: string
  /** Either the old password or a code proves the user. */
  oldPassword?: string
  vcode?: string
}

/** Tells whether the server took the new password; where it did not, the user has read why. */
export async function savePassword(data: NewPassword): Promise<boolean> {
  const login = useLoginStore()
  try {
    await login.updateUserPwd({ id: login.getUserId, data })
    return true
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    const reason = reasonOf(error)
    const message = `密码修改失败${reason && `原因：${reason}`}`
    showAlert({ title: '设置新密码', message, kind: 'error', closesAfter: 3000 })
    return false
  }
}

function reasonOf(error: RequestError): string {
  const entry = wordTransport(error) ?? MessageCatalogue[error.prefix + error.serverMessage]
  return entry?.text.cn ?? error.serverMessage
}
