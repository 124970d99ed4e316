import axios from 'axios'
import { Settings } from '@/config/settings'
import { platform } from '@/platform'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'

const TIMEOUT_MS = 10_000

/**
 * Speaks a short text. With a token, it uses the speech service, otherwise the device's own voice. It shows errors of
 * the service and only logs all others.
 */
export async function speakText({ token, text }: { token: string; text: string }): Promise<void> {
  DebugLog.log(text)
  try {
    if (!token) return await platform.voice.speak(text)
    const address = `${Settings.speechAddress}/text2audio`
    const options = { timeout: TIMEOUT_MS, responseType: 'blob' } as const
    const { data } = await axios.post<Blob>(address, toRequestBody(token, text), options)
    if (data.type.startsWith('audio/mp3')) await platform.audio.play(data, { volume: 0.3 })
    else if (data.type.startsWith('application/json')) showAlert({ title: '百度语音', message: await data.text() })
  } catch (error) {
    DebugLog.log(error)
  }
}

/** The speech service calls the speed `spd`, the pitch `pit`, the volume `vol` and the voice `per`. */
function toRequestBody(token: string, text: string): URLSearchParams {
  return new URLSearchParams({
    tex: text,
    tok: token,
    spd: '5',
    pit: '5',
    vol: '15',
    per: '4',
    cuid: token,
    ctp: '1',
    lan: 'zh',
  })
}
