interface Registration {
  mobileNo: string
  vcode: string
  password: string
  repeated: string
  name: string
}

/** Whether the text is a mobile number, with or without the leading 0 of long-distance calls. */
export function isPhoneNumber(text: string): boolean {
  return /^0?1[3-9]\d{9}$/.test(text)
}

/**
 * Returns the reason why the form can't be submitted, or undefined. The errors below the fields follow stricter rules,
 * but don't prevent submitting.
 */
export function judgeForm({ mobileNo, vcode, password, repeated, name }: Registration): string | undefined {
  if (!password || !repeated || !name.trim() || !vcode) return '请填写完整'
  if (!isPhoneNumber(mobileNo)) return '请输入正确的手机号'
  if (password.length < 6) return '密码长度不能低于6位'
  if (password !== repeated) return '两次输入密码不一致'
  return undefined
}
