/** Hides the middle of the user's phone number: 138****0001. */
export function maskedNumber(mobileNo = ''): string {
  return `${mobileNo.slice(0, 3)}****${mobileNo.slice(7, 11)}`
}
