import { faceMatch } from '@/config/developerServices'
import { useFileStore, getFileUrl } from '@/store/modules/file'
import { base64Of, readDataUrl } from '@/util/dataUrl'
import { requestCloud } from '../cloud'

interface MatchReply {
  error_msg?: string
  error_code?: number
  result?: { score: number } | null
}

/** Minimum score at which two pictures count as the same person. */
const MIN_MATCH_SCORE = 55

const ERROR_MESSAGES: Readonly<Record<number, string>> = {
  223120: '活体检测失败，请勿使用照片',
  223114: '拍摄时不要晃动手机',
  223116: '请勿遮挡面部',
  222013: '请上传正确格式的用户头像',
  222201: '服务器异常，请重试',
  222202: '用户头像或捕捉的图片不含有人脸',
  222204: '下载用户头像失败',
  223127: '请勿遮挡嘴巴',
}

/** Returns the error message for the user, or undefined if the faces match. */
export function getMatchError({ error_msg, error_code = 0, result }: MatchReply): string | undefined {
  if (error_msg !== 'SUCCESS') return ERROR_MESSAGES[error_code] ?? `${error_code} 未知错误`
  return (result?.score ?? 0) >= MIN_MATCH_SCORE ? undefined : '匹配得分过低，下单失败'
}

async function fetchAvatar(avatar: string | undefined): Promise<Response> {
  // The service rejects this placeholder, and its error tells the user that the avatar is unsuitable.
  if (!avatar) return fetch('imgs/person.svg')
  const files = useFileStore()
  const token = await files.requireFsToken()
  const reply = await fetch(getFileUrl(avatar, token))
  return reply.status === 401 ? fetch(getFileUrl(avatar, await files.requireFsToken(token))) : reply
}

/** Compares a picture with the user's avatar. Sends both as data, so the service needs no access to the files. */
export async function matchFace(picture: string, avatar: string | undefined): Promise<MatchReply> {
  const avatarResponse = await fetchAvatar(avatar)
  if (!avatarResponse.ok) return { error_code: 222204 }
  const avatarPicture = await readDataUrl(await avatarResponse.blob())
  const options = { image_type: 'BASE64', face_type: 'LIVE', quality_control: 'LOW' }
  return requestCloud<MatchReply>(
    faceMatch,
    '/rest/2.0/face/v3/match',
    [
      { ...options, image: base64Of(picture), liveness_control: 'NORMAL' },
      { ...options, image: base64Of(avatarPicture), liveness_control: 'LOW' },
    ],
    5000,
  )
}
