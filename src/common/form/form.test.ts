import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { h, nextTick, reactive, type Component } from 'vue'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import { closeTopLayer } from '@/ui/layers'
import ChoiceField from './ChoiceField.vue'
import DialogField from './DialogField.vue'
import { finishTyping } from './finishTyping'
import FormRow from './FormRow.vue'
import KroDayPicker from './KroDayPicker.vue'
import NumberCell from './NumberCell.vue'
import NumberField from './NumberField.vue'
import { staffOptions } from './people'
import { atMost, filled, notLonger } from './rules'
import SuggestField from './SuggestField.vue'
import TextField from './TextField.vue'
import { useForm } from './useForm'

enableAutoUnmount(afterEach)
useTestStore()

describe('a form', () => {
  const createForm = () =>
    useForm({ reason: '', text: '', volume: 10, lines: ['A'] }, ({ reason }) => ({
      text: { visible: reason !== '其他', rules: reason ? [] : [filled('请说明'), notLonger(4, '太长')] },
      volume: { rules: [atMost(100, '超过100方')] },
      lines: { rules: [filled('请选择楼号')] },
    }))

  it('shows an error from the first failed check until a check passes', () => {
    const { values, fields, validate } = createForm()
    values.volume = 200
    expect(fields.value.volume.error).toBe('')

    expect(validate()).toBe(false)
    expect([fields.value.text.error, fields.value.volume.error]).toEqual(['请说明', '超过100方'])
    Object.assign(values, { text: '工地停工了', volume: 20 })
    expect([fields.value.text.error, fields.value.volume.error]).toEqual(['太长', ''])
    values.volume = 300
    expect(fields.value.volume.error).toBe('超过100方')

    values.volume = 30
    expect(validate('volume')).toBe(true)
    values.volume = 300
    expect(fields.value.volume.error).toBe('')
    expect(fields.value.text.error).toBe('太长')
  })

  it('applies rules and visibility that depend on other values', () => {
    const { values, fields, validate } = createForm()
    expect(validate()).toBe(false)
    values.reason = '天气异常'
    expect(fields.value.text.error).toBe('')
    expect(validate()).toBe(true)
    values.reason = '其他'
    expect(fields.value.text.visible).toBe(false)
  })

  it('takes values from a loaded record only for fields that the user has not edited, and copies them', () => {
    const { values, fields, dirty, isTouched, validate, update, reset } = createForm()
    const order = { volume: 35, lines: ['B'] }
    update(order)
    expect([values, dirty.value]).toEqual([{ reason: '', text: '', volume: 35, lines: ['B'] }, false])

    values.lines.push('C')
    expect([isTouched('lines'), isTouched('volume'), order.lines]).toEqual([true, false, ['B']])
    for (const volume of [40, 45]) update({ volume, lines: ['B', 'C'] })
    update({ volume: 50, lines: [] })
    expect(values).toMatchObject({ volume: 50, lines: ['B', 'C'] })

    validate()
    reset()
    expect([values.lines, dirty.value, fields.value.text.error]).toEqual([['B'], false, ''])
  })
})

it('a form row shows an error after the user has left its text field', async () => {
  const { values, fields } = useForm({ text: ' ' }, () => ({ text: { rules: [filled('请说明')] } }))
  const row = mount({ render: () => h(FormRow, { field: fields.value.text }, () => h('input')) })
  await row.get('input').trigger('focusout')
  const errors = () => row.findAll('[role=alert]').map((error) => error.text())
  await expect.poll(errors).toEqual(['请说明'])
  values.text = '改期'
  await nextTick()
  expect(errors()).toEqual([])
})

it.each([
  ['on the unit focuses', '.unit', 'INPUT'],
  ['on the space beside it focuses', '.control', 'INPUT'],
  ['on − does not focus', 'button', 'BODY'],
])('a tap %s the number field of a form row', async (_name, selector, focused) => {
  const { fields } = useForm({ speed: 40 }, () => ({}))
  const control = () => h(NumberField, { modelValue: 40, unit: '方/小时', step: 1 })
  const row = mount({ render: () => h(FormRow, { field: fields.value.speed }, control) }, { attachTo: document.body })
  await row.get(selector).trigger('click')
  expect(document.activeElement?.tagName).toBe(focused)
})

it('a tap into the text field of a form row places the cursor, even if the button beside it has the focus', () => {
  const { fields } = useForm({ site: '3#楼' }, () => ({}))
  const control = () => h(SuggestField, { modelValue: '3#楼', suggestions: [] })
  const row = mount({ render: () => h(FormRow, { field: fields.value.site }, control) }, { attachTo: document.body })
  row.get('button').element.focus()
  // `dispatchEvent` returns false if the default action is prevented.
  const tap = (selector: string) =>
    row.get(selector).element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  expect([tap('textarea'), tap('.label')]).toEqual([true, false])
})

it('a tap on the label of a form row opens its dialog', async () => {
  const { fields } = useForm({ day: '2026-05-20' }, () => ({}))
  const open = vi.fn()
  const control = () => h(DialogField, { text: '2026-05-20', onClick: open })
  const row = mount({ render: () => h(FormRow, { field: fields.value.day }, control) })
  await row.get('.label').trigger('click')
  expect(open).toHaveBeenCalledTimes(1)
})

it.each([
  [{}, ' A 1 \n', 'A 1'],
  [{ inputmode: 'tel' }, '138 0000 1111 ', '13800001111'],
])('a text field with the attributes %j removes needless spaces from "%s"', async (attrs, typed, result) => {
  const state = reactive({ modelValue: '', 'onUpdate:modelValue': (text: string) => (state.modelValue = text) })
  const input = mount({ render: () => h(TextField, { ...attrs, ...state }) }).get('textarea')
  await input.setValue(typed)
  await input.trigger('change')
  expect([state.modelValue, input.element.value]).toEqual([result, result])
})

it('a text field passes on characters that are still being composed', async () => {
  const onUpdate = vi.fn()
  const props = { modelValue: '', 'onUpdate:modelValue': onUpdate }
  const input = mount(TextField, { props }).get('textarea')
  await input.trigger('compositionstart')
  input.element.value = '路上有积水'
  await input.trigger('input')
  expect(onUpdate).toHaveBeenLastCalledWith('路上有积水')
})

it.each<[string, Component, old: string | number, value: string | number]>([
  ['text field', TextField, '10.00', '118.00'],
  ['number field', NumberField, 10, 118],
])('a %s keeps its text selected when the form changes it', async (_name, control, old, value) => {
  const state = reactive({ modelValue: old })
  const field = mount({ render: () => h(control, state) }, { attachTo: document.body })
  const input = field.get<HTMLInputElement>('input, textarea').element
  const getSelection = () => input.value.slice(input.selectionStart ?? 0, input.selectionEnd ?? 0)
  input.focus()
  input.select()
  state.modelValue = value
  await nextTick()
  expect(getSelection()).toBe(String(value))

  input.setSelectionRange(1, 1)
  state.modelValue = old
  await nextTick()
  expect([input.value, getSelection()]).toEqual([String(old), ''])
})

it('going back closes only the suggestions of a text field', async () => {
  const suggestions = [{ name: '地下室', value: '地下室' }]
  const field = mount(SuggestField, { props: { modelValue: '', suggestions }, attachTo: document.body })
  await field.get('[aria-label=选择]').trigger('click')
  expect(field.text()).toContain('地下室')
  expect([closeTopLayer(), closeTopLayer()]).toEqual([true, false])
  await nextTick()
  expect(field.text()).toBe('')
})

it('Tab closes the suggestions of a text field, so that it leads to the next field', async () => {
  const suggestions = [{ name: '地下室', value: '地下室' }]
  const field = mount(SuggestField, { props: { modelValue: '屋面', suggestions } })
  await field.get('[aria-label=选择]').trigger('click')
  await field.get('textarea').trigger('keydown', { key: 'Tab' })
  expect(field.text()).toBe('')
})

describe('a number field', () => {
  const signedVolume = { min: 0, max: 10, decimals: 2, fallback: 10, step: 1 }
  const speed = { min: 1, max: 120, decimals: 0, fallback: 35, step: 1 }
  const addedVolume = { min: -39, max: 10000, fallback: 10, step: 1 }

  function field(props: object, modelValue: number | null) {
    const state = reactive({ modelValue, 'onUpdate:modelValue': (value: number | null) => (state.modelValue = value) })
    const wrapper = mount({ render: () => h(NumberField, { ...props, ...state }) })
    return { wrapper, state, input: wrapper.get('input') }
  }

  it.each([
    { props: signedVolume, typed: '12', text: '10.00', value: 10 },
    { props: signedVolume, typed: '7.456', text: '7.46', value: 7.46 },
    { props: signedVolume, typed: '9.999', text: '10.00', value: 10 },
    { props: signedVolume, typed: '方', text: '10.00', value: 10 },
    { props: speed, typed: '35.9', text: '35', value: 35 },
    { props: speed, typed: '', text: '35', value: 35 },
    { props: speed, typed: '0', text: '1', value: 1 },
    { props: addedVolume, typed: '-50', text: '-39', value: -39 },
    { props: addedVolume, typed: '2.5', text: '2.5', value: 2.5 },
    { props: { ...addedVolume, min: 21 }, typed: '', text: '21', value: 21 },
    { props: {}, typed: '方', text: '', value: null },
    { props: {}, typed: '1,200', text: '1200', value: 1200 },
    { props: {}, typed: '1 234 567.5', text: '1234567.5', value: 1234567.5 },
    { props: {}, typed: '１２。５', text: '12.5', value: 12.5 },
    { props: {}, typed: '12,5', text: '', value: null },
    { props: {}, typed: '12-15', text: '', value: null },
  ])('turns $typed into $text when the user leaves the field', async ({ props, typed, text, value }) => {
    const { state, input } = field(props, 5)
    await input.setValue(typed)
    expect([input.element.value, state.modelValue]).toEqual([text, value])
  })

  it.each([
    { props: signedVolume, from: 9.5, tap: '增加', to: 10 },
    { props: signedVolume, from: 0, tap: '减少', to: 0 },
    { props: signedVolume, from: 0.5, tap: '减少', to: 0 },
    { props: { ...addedVolume, min: 21 }, from: 10, tap: '减少', to: 10 },
    { props: { ...addedVolume, min: 21 }, from: 10, tap: '增加', to: 11 },
    { props: addedVolume, from: 0.1 + 0.2, tap: '增加', to: 1.3 },
    { props: { min: 1, step: 1 }, from: null, tap: '减少', to: null },
    // Some services send numbers as strings.
    { props: speed, from: '50' as unknown as number, tap: '增加', to: 51 },
  ])('changes $from to $to after a tap on $tap', async ({ props, from, tap, to }) => {
    const { wrapper, state } = field(props, from)
    await wrapper.get(`[aria-label=${tap}]`).trigger('click')
    expect(state.modelValue).toBe(to)
  })

  it('shows a message for input that is not a number, and ignores the tap that ended the input', async () => {
    const { input } = field(signedVolume, 5)
    window.dispatchEvent(new Event('pointerdown'))
    await input.setValue('12,5')
    expect([useAppStore().getSnackBar.text, finishTyping(), finishTyping()]).toEqual([
      '“12,5”不是数字，请重新输入',
      false,
      true,
    ])
  })

  it('does not reformat the input while the user is typing, and shows a value that the form sets', async () => {
    const { state, input } = field(signedVolume, 5)
    input.element.value = '7.'
    await input.trigger('input')
    expect([input.element.value, state.modelValue]).toEqual(['7.', 7])
    state.modelValue = 3
    await nextTick()
    expect(input.element.value).toBe('3')
  })
})

it('a number in a table changes with each key, keeps its decimals, and ignores reloaded data while the user types', async () => {
  const state = reactive({
    modelValue: 280.501,
    text: '280.50',
    'onUpdate:modelValue': (quantity: number) => (state.modelValue = quantity),
  })
  const input = mount({ render: () => h(NumberCell, { ...state }) }).get('input')
  const type = async (text: string) => {
    input.element.value = text
    await input.trigger('input')
    return state.modelValue
  }
  await input.trigger('blur')
  expect(state.modelValue).toBe(280.501)

  expect([await type('28'), await type('281')]).toEqual([28, 281])
  Object.assign(state, { modelValue: 290, text: '290.00' })
  await nextTick()
  expect(input.element.value).toBe('281')
  expect([await type('-5'), await type(''), await type('28q')]).toEqual([0, 280.501, 280.501])
  await input.trigger('blur')
  expect(useAppStore().getSnackBar.text).toBe('“28q”不是数字，请重新输入')
  expect(input.element.value).toBe('290.00')
})

describe('a choice field', () => {
  const mixingLines = [
    { value: 'm1', name: '1号楼' },
    { value: 'm2', name: '2号楼' },
  ]

  function field(modelValue: string | null | string[], options: readonly (string | { value: string; name: string })[]) {
    const state = reactive({
      modelValue,
      options,
      loadOptions: undefined as undefined | (() => Promise<void>),
      'onUpdate:modelValue': (value: typeof modelValue) => (state.modelValue = value),
      onChange: vi.fn(),
    })
    const wrapper = mount({ render: () => h(ChoiceField as Component, { ...state }) })
    const tap = async (text: string) => {
      const buttons = [wrapper.get('button').element, ...document.querySelectorAll('button')]
      buttons
        .filter((button) => button.textContent.trim().startsWith(text))
        .at(-1)
        ?.click()
      await flushPromises()
    }
    return { state, tap, shown: () => wrapper.get('button').text() }
  }

  it('stores ids in the order in which the user chose them, and shows their names', async () => {
    // The mixing line m9 is no longer offered, so its name is unknown.
    const { shown, state, tap } = field(['m9'], mixingLines)
    expect(shown()).toBe('请选择')
    await tap('请选择')
    await tap('2号楼')
    await tap('1号楼')
    expect(state.modelValue).toEqual(['m9', 'm2', 'm1'])
    expect(shown()).toBe('2号楼, 1号楼')
    await tap('2号楼')
    await tap('确定')
    expect([state.modelValue, shown()]).toEqual([['m9', 'm1'], '1号楼'])
  })

  it('searches a long list for a part of a name', async () => {
    const cars = Array.from({ length: 30 }, (_, index) => ({
      value: `c${index}`,
      name: `A${index}`,
      disabled: index === 21,
    }))
    const { state, tap } = field('', cars)
    await tap('请选择')
    const search = document.querySelector<HTMLInputElement>('[aria-label=搜索]')
    if (!search) throw new Error('There is no search')
    search.value = 'a2'
    search.dispatchEvent(new Event('input'))
    await flushPromises()
    expect(document.querySelectorAll('.entry')).toHaveLength(11)
    await tap('A21')
    expect(state.modelValue).toBe('')
    await tap('A22')
    expect(state.modelValue).toBe('c22')
  })

  it('chooses the only match on Enter, but none if there are several or while an input method is composing text', async () => {
    const cars = Array.from({ length: 30 }, (_, index) => ({
      value: `c${index}`,
      name: `A${index}`,
      disabled: index === 21,
    }))
    const { state, tap } = field(['c5'], cars)
    await tap('A5')
    const search = document.querySelector<HTMLInputElement>('[aria-label=搜索]')
    const enter = async (text: string, isComposing = false) => {
      if (search) search.value = text
      search?.dispatchEvent(new Event('input'))
      await flushPromises()
      search?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing }))
      return state.modelValue
    }
    expect(await enter('a2')).toEqual(['c5'])
    expect(await enter('a21')).toEqual(['c5'])
    expect(await enter('a22', true)).toEqual(['c5'])
    expect(await enter('a22')).toEqual(['c5', 'c22'])
    // Pressing Enter again does not deselect the option.
    expect(await enter('a22')).toEqual(['c5', 'c22'])
  })

  it('loads missing options when the user opens it', async () => {
    const { state, tap } = field('', [])
    let respond = () => {}
    state.loadOptions = () => new Promise((resolve) => (respond = resolve))
    await nextTick()
    await tap('请选择')
    expect(document.body.textContent).toContain('加载中......')
    state.options = mixingLines
    respond()
    await flushPromises()
    await tap('2号楼')
    expect(state.modelValue).toBe('m2')
  })

  it('allows one choice, shows a value that is not among the options, and shows a message if there are no options', async () => {
    const { shown, state, tap } = field('06:30', ['06:00', '07:00'])
    expect(shown()).toBe('06:30')
    await tap('06:30')
    await tap('07:00')
    expect([state.modelValue, shown()]).toEqual(['07:00', '07:00'])
    await tap('07:00')
    await tap('07:00')
    expect(state.onChange).toHaveBeenCalledTimes(1)

    state.options = []
    await nextTick()
    await tap('请选择')
    expect(document.body.textContent).toContain('没有数据')
  })
})

it.each([
  ['the first allowed day instead of an earlier one', '2024-05-10', '2024-05-20'],
  ['the current day if it is allowed', '2024-05-22', '2024-05-22'],
])('confirming a date without a new choice picks %s', async (_what, day, picked) => {
  const dialog = mount(KroDayPicker, { props: { day, min: '2024-05-20' }, attachTo: document.body })
  await flushPromises()
  expect(document.querySelector('.van-calendar__selected-day')?.textContent).toBe(picked.slice(-2))
  document.querySelector<HTMLElement>('.kro-dialog-buttons button:last-child')?.click()
  expect(dialog.emitted('pick')).toEqual([[picked]])
})

it('adds the last digits of the phone number to names that are missing or not unique', () => {
  const staff = [
    { id: '1', name: '王伟', mobileNo: '13800001111' },
    { id: '2', name: '王伟', mobileNo: '13800002222' },
    { id: '3', name: '李强', mobileNo: '13800003333' },
    { id: '4', mobileNo: '13800004444' },
  ]
  expect(staffOptions(staff).map(({ name }) => name)).toEqual(['王伟 (1111)', '王伟 (2222)', '李强', '未命名 (4444)'])
})
