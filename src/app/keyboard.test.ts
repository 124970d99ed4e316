import { afterEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { addLayer } from '@/ui/layers'
import { handleKeyDown } from './keyboard'

document.addEventListener('keydown', handleKeyDown, true)
afterEach(() => (document.body.innerHTML = ''))

/** Presses a key on the focused element. Returns false if the app has prevented the browser's own action. */
const press = (key: string, shiftKey = false, repeat = false) => {
  const event = new KeyboardEvent('keydown', { key, shiftKey, repeat, bubbles: true, cancelable: true })
  return (document.activeElement ?? document.body).dispatchEvent(event)
}

it('Escape closes only the topmost layer', () => {
  const closed: string[] = []
  const open = (name: string) => {
    const remove = addLayer(() => {
      closed.push(name)
      remove()
    })
  }
  open('sheet')
  open('dialog')
  // While the user composes a Chinese character, Escape belongs to the input method.
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', isComposing: true }))
  expect(closed).toEqual([])
  press('Escape')
  expect(closed).toEqual(['dialog'])
  press('Escape')
  press('Escape')
  expect(closed).toEqual(['dialog', 'sheet'])
})

const focused = () => document.activeElement?.id

it('Tab stays within the open dialog', () => {
  document.body.innerHTML = `
    <button id="below">below</button>
    <div role="dialog" style="display: none"><button>closed</button></div>
    <div role="dialog"><button id="no">no</button><input id="text" /><button id="plus" tabindex="-1">+</button><button disabled>busy</button><button id="yes">yes</button><button tabindex="-1">×</button></div>`
  document.getElementById('below')?.focus()
  press('Tab')
  expect(focused()).toBe('no')
  press('Tab', true)
  expect(focused()).toBe('yes')
  press('Tab')
  expect(focused()).toBe('no')
  // Between the first and the last button the browser moves the focus itself.
  expect(press('Tab')).toBe(true)
  document.getElementById('plus')?.focus()
  expect([press('Tab'), press('Tab', true)]).toEqual([true, true])
})

it('Tab selects the text of the next field, but not of a field that is tapped after Tab has left the page', () => {
  document.body.innerHTML = '<input id="volume" value="120" />'
  const input = document.getElementById('volume') as HTMLInputElement
  const getSelectionAfterFocus = () => {
    input.setSelectionRange(3, 3)
    input.focus()
    return [input.selectionStart, input.selectionEnd]
  }
  press('Tab')
  expect(getSelectionAfterFocus()).toEqual([0, 3])

  input.blur()
  press('Tab')
  document.dispatchEvent(new Event('pointerdown'))
  expect(getSelectionAfterFocus()).toEqual([3, 3])
})

it('arrow keys move through the list of a sheet, starting at the selected entry', () => {
  document.body.innerHTML = `
    <div role="dialog" id="sheet" tabindex="0">
      <div class="kro-list-sheet">
        <textarea id="search" enterkeyhint="search"></textarea><button tabindex="-1">×</button>
        <button id="first">1</button><h3>more</h3><button disabled>2</button><a id="third" href="tel:3">3</a>
        <button id="chosen" aria-pressed="true">4</button>
      </div>
      <textarea id="letter"></textarea><button id="done">done</button>
    </div>
    <div role="dialog"><input id="other" /></div>`
  const walk = (from: string, ...keys: string[]) => {
    document.getElementById(from)?.focus()
    return keys.map((key) => (press(key), focused()))
  }
  expect(walk('sheet', 'ArrowDown', 'ArrowUp', 'ArrowUp', 'ArrowUp')).toEqual(['chosen', 'third', 'first', 'search'])
  expect(walk('search', 'ArrowDown')).toEqual(['chosen'])
  document.getElementById('chosen')?.removeAttribute('aria-pressed')
  expect(walk('search', 'ArrowUp', 'ArrowDown', 'ArrowDown')).toEqual(['search', 'first', 'third'])
  expect(walk('done', 'ArrowDown')).toEqual(['done'])
  for (const id of ['letter', 'other']) {
    document.getElementById(id)?.focus()
    expect([press('ArrowDown'), focused()]).toEqual([true, id])
  }
})

it('Enter moves from field to field, and then to the main button', async () => {
  document.body.innerHTML = `
    <div id="vapp">
      <form><input id="search" /></form>
      <input id="volume" value="120" /><button>+</button><input type="checkbox" /><input disabled />
      <textarea id="remark" rows="1">yes</textarea><textarea id="letter" rows="5"></textarea>
      <div class="kro-bottom-btn"><button>no</button><button id="send" class="primary">yes</button></div>
    </div>`
  const pressed = vi.fn()
  const getInput = (id: string) => document.getElementById(id) as HTMLInputElement
  getInput('send').addEventListener('click', pressed)

  getInput('volume').focus()
  expect(press('Enter')).toBe(false)
  await nextTick()
  expect([focused(), getInput('remark').selectionStart, getInput('remark').selectionEnd]).toEqual(['remark', 0, 3])
  press('Enter')
  expect([focused(), pressed.mock.calls.length]).toEqual(['send', 0])

  for (const id of ['search', 'letter']) {
    getInput(id).focus()
    expect([press('Enter'), focused()]).toEqual([true, id])
  }
})

it('Enter in the last field of a dialog presses the main button', () => {
  document.body.innerHTML = `
    <div role="dialog"><input id="number" /><p class="kro-dialog-buttons"><button>no</button><button id="yes">yes</button></p></div>`
  const confirmed = vi.fn()
  document.getElementById('yes')?.addEventListener('click', confirmed)
  document.getElementById('number')?.focus()
  press('Enter')
  expect(confirmed).toHaveBeenCalledOnce()
})

it('Enter and Space press a row only once while held down, and not while it ignores taps', () => {
  document.body.innerHTML = '<div id="row" role="button" tabindex="0">row</div>'
  const row = document.getElementById('row')
  const opened = vi.fn()
  row?.addEventListener('click', opened)
  row?.focus()
  press('Enter')
  press('Enter', false, true)
  expect(press(' ')).toBe(false)
  expect(opened).toHaveBeenCalledTimes(2)
  row?.style.setProperty('pointer-events', 'none')
  press('Enter')
  expect(opened).toHaveBeenCalledTimes(2)
})
