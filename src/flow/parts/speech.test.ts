import axios from 'axios'
import { Hono } from 'hono'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { Settings } from '@/config/settings'
import { AppBus } from '@/store/appBus'
import { recordSpeech, usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { showAlert } from '@/ui/alert'
import { funcFetchTTSToken } from '../steps/app'
import { speakText } from './speech'

vi.mock('@/ui/alert')
useTestStore()
const server = useLocalServer()

it('plays the audio from the speech service, and shows its error message', async () => {
  const requestBodies: string[] = []
  const service = new Hono().post('/text2audio', async (context) => {
    requestBodies.push(await context.req.text())
    if (requestBodies.length > 1) return context.json({ err_msg: 'no quota' })
    return context.body('sound', { headers: { 'Content-Type': 'audio/mp3' } })
  })
  const { adapter, env } = axios.defaults
  const { speechAddress } = Settings
  onTestFinished(() => void Object.assign(axios.defaults, { adapter, env }))
  onTestFinished(() => void Object.assign(Settings, { speechAddress }))
  const fetchFromService = async (request: string | URL | Request, init?: RequestInit) =>
    service.request(request as Request, init)
  Object.assign(axios.defaults, { adapter: 'fetch', env: { ...env, fetch: fetchFromService, Request, Response } })
  Object.assign(Settings, { speechAddress: 'https://speech.example' })
  const phone = usePhone()
  phone.fail('audio.play')

  await speakText({ token: 'T', text: '请装料 3#' })
  const text = encodeURIComponent('请装料')
  expect(requestBodies).toEqual([`tex=${text}+3%23&tok=T&spd=5&pit=5&vol=15&per=4&cuid=T&ctp=1&lan=zh`])
  expect(phone.calls).toMatchObject([{ method: 'audio.play', args: [expect.anything(), { volume: 0.3 }] }])

  await speakText({ token: 'T', text: '请装料' })
  expect(showAlert).toHaveBeenCalledWith({ title: '百度语音', message: '{"err_msg":"no quota"}' })
})

it("uses the device's own voice and requests no token if no speech service is configured", async () => {
  const spokenTexts = recordSpeech()
  await funcFetchTTSToken(AppBus.vm)
  expect(server.requests()).toEqual([])
  await speakText({ token: AppBus.vm.getTTSToken(), text: '请装料' })
  expect(spokenTexts).toEqual(['请装料'])
})
