import { afterEach, expect, it } from 'vitest'
import { addLayer } from '@/util/layers'
import { followKeys } from './keyboard'

document.addEventListener('keydown', followKeys, true)
afterEach(() => (document.body.innerHTML = ''))

const press = (key: string, shiftKey = false) => {
  const event = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true })
  return (document.activeElement ?? document.body).dispatchEvent(event)
}

it('Escape closes what lies on top, one at a time', () => {
  const closed: string[] = []
  const open = (name: string) => {
    const remove = addLayer(() => {
      closed.push(name)
      remove()
    })
  }
  open('sheet')
  open('dialog')
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', isComposing: true }))
  expect(closed).toEqual([])
  press('Escape')
  expect(closed).toEqual(['dialog'])
  press('Escape')
  press('Escape')
  expect(closed).toEqual(['dialog', 'sheet'])
})

it('Tab stays within the dialog that is open', () => {
  document.body.innerHTML = `
    <button id="below">below</button>
    <div role="dialog" style="display: none"><button>closed</button></div>
    <div role="dialog"><button id="no">no</button><input id="text" /><button disabled>busy</button><button id="yes">yes</button></div>`
  const focused = () => document.activeElement?.id
  document.getElementById('below')?.focus()
  press('Tab')
  expect(focused()).toBe('no')
  press('Tab', true)
  expect(focused()).toBe('yes')
  press('Tab')
  expect(focused()).toBe('no')
  // Between the first and the last button the browser moves the focus itself.
  expect(press('Tab')).toBe(true)
})
