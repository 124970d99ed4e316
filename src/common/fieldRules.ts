import type { FieldRule } from 'vant'

const PHONE_NUMBER = /^1\d{10}$/

/** Rules that forms share; a field shows the text of the first one that fails. */
export const required: FieldRule = { required: true, message: '该项不能为空' }
export const phonePattern: FieldRule = { pattern: PHONE_NUMBER, message: '手机号码有误，请重填' }

export function isPhoneNumber(value: string): boolean {
  return PHONE_NUMBER.test(value)
}
