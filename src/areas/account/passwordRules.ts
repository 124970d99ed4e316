import type { Rule } from '@/common/form/rules'

const MIN_LENGTH = 6
const WEAK_PASSWORDS = ['password', 'qwerty', 'abcdef', 'abc123']

export const longEnough: Rule<string> = (password) => password.length < MIN_LENGTH && '密码长度要大于等于6'

export function sameAs(password: string): Rule<string> {
  return (repeated) => repeated !== password && '密码不一致'
}

export function differentFrom(oldPassword: string): Rule<string> {
  return (password) => password === oldPassword && '新密码不能与旧密码相同'
}

/** Rejects the user's own phone number and common passwords. Only the forms for signed-in users also reject 123456. */
export function notSimple(mobileNo: string | undefined, otherWeakPasswords: readonly string[] = []): Rule<string> {
  return (password) =>
    [mobileNo, ...WEAK_PASSWORDS, ...otherWeakPasswords].includes(password) && '密码过于简单，请重新输入'
}
