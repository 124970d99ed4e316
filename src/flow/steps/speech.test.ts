import { expect, it, onTestFinished, vi } from 'vitest'
import { Settings } from '@/config/settings'
import { usePhone } from '@/testing/phone'
import { showAlert } from '@/util/alert'
import { speakText } from './speech'

vi.mock('@/util/alert')

it('plays what the speech service says, and shows its refusal', async () => {
  const { speechAddress } = Settings
  Object.assign(Settings, { speechAddress: 'https://speech.example' })
  onTestFinished(() => void vi.unstubAllGlobals())
  onTestFinished(() => void Object.assign(Settings, { speechAddress }))
  const phone = usePhone()
  phone.fail('audio.play')
  const service = vi.fn<typeof fetch>()
  vi.stubGlobal('fetch', service)

  service.mockResolvedValueOnce(new Response('sound', { headers: { 'Content-Type': 'audio/mp3' } }))
  await speakText({ token: 'T', text: '请装料 3#' })
  expect(String(service.mock.lastCall?.[1]?.body)).toBe(
    `tex=${encodeURIComponent('请装料')}+3%23&tok=T&spd=5&pit=5&vol=15&per=4&cuid=T&ctp=1&lan=zh`,
  )
  expect(phone.calls).toMatchObject([{ ability: 'audio.play', given: [expect.anything(), { volume: 0.3 }] }])

  service.mockResolvedValueOnce(Response.json({ err_msg: 'no quota' }))
  await speakText({ token: 'T', text: '请装料' })
  expect(showAlert).toHaveBeenCalledWith({ title: '百度语音', message: '{"err_msg":"no quota"}' })
})
