import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'

/** Each test imports the module again, because the widget library reuses the element of its first dialog. */
let alerts: typeof import('./alert')
beforeEach(async () => void (alerts = await import('./alert')))

const shown = () => [...document.querySelectorAll('.van-dialog__header')].map(({ textContent }) => textContent)

afterEach(() => {
  document.body.innerHTML = ''
  vi.resetModules()
})

it('a question resolves to false when another dialog replaces it', async () => {
  const answer = alerts.askUser('选择视频大小')
  await vi.waitFor(() => expect(shown()).toEqual(['选择视频大小']))
  alerts.showAlert({ title: '自动更新', closesAfter: 1500 })
  await expect(answer).resolves.toBe(false)
})

it('going back from a choice selects neither option', async () => {
  const { closeTopLayer } = await import('./layers')
  const openQuestion = () => alerts.askUserToChoose('选择视频大小', '', { yes: '压缩版', no: '高清版' })
  const dismissed = openQuestion()
  await vi.waitFor(() => expect(shown()).toEqual(['选择视频大小']))
  closeTopLayer()
  await expect(dismissed).resolves.toBeUndefined()

  const answered = openQuestion()
  await vi.waitFor(() => expect(document.querySelector<HTMLElement>('.van-dialog')?.style.display).not.toBe('none'))
  document.querySelector<HTMLElement>('.van-dialog__cancel')?.click()
  await expect(answered).resolves.toBe(false)
})

it.each([
  ['resolves to true after a tap on the main button', '.van-dialog__confirm', true],
  ['resolves to false after a tap on the other button', '.van-dialog__cancel', false],
  ['resolves to false after a tap outside it', '.van-overlay', false],
])('a question without a message %s', async (_, selector, expected) => {
  const answer = alerts.askUser('是否继续?')
  await vi.waitFor(() => expect(shown()).toEqual(['是否继续?']))
  document.querySelector<HTMLElement>(selector)?.click()
  await expect(answer).resolves.toBe(expected)
})

it('a question closes with its screen, but an alert stays open', async () => {
  const answer = alerts.askUser('是否继续?')
  alerts.closeOpenQuestion()
  await expect(answer).resolves.toBe(false)
  alerts.showAlert({ title: '访问搅拌站' })
  alerts.closeOpenQuestion()
  await vi.waitFor(() => expect(shown()).toEqual(['访问搅拌站']))
})

it('results that the user is not waiting for appear one by one, after the open question has closed', async () => {
  const answer = alerts.askUser('是否继续?')
  void alerts.showAlertLater({ title: '我要下单' })
  void alerts.showAlertLater({ title: '反馈' })
  await vi.waitFor(() => expect(shown()).toEqual(['是否继续?']))
  const confirm = () => document.querySelector<HTMLElement>('.van-dialog__confirm')?.click()
  confirm()
  await expect(answer).resolves.toBe(true)
  await vi.waitFor(() => expect(shown()).toEqual(['我要下单']))
  confirm()
  await vi.waitFor(() => expect(shown()).toEqual(['反馈']))
})

it('any tap closes an alert that closes by itself, but not the question after it', async () => {
  const isOpen = () => document.querySelector<HTMLElement>('.van-dialog')?.style.display !== 'none'
  alerts.showAlert({ title: '操作成功', closesAfter: 60_000 })
  await vi.waitFor(() => expect(shown()).toEqual(['操作成功']))
  expect(document.querySelector('.van-overlay')).toBeNull()
  document.body.click()
  await vi.waitFor(() => expect(isOpen()).toBe(false))

  void alerts.askUser('是否继续?')
  await vi.waitFor(() => expect(shown()).toEqual(['是否继续?']))
  document.body.click()
  await nextTick()
  expect(isOpen()).toBe(true)
})
