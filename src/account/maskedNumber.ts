/** An own number as it may stand on the screen: 138****0001. */
export function maskedNumber(mobileNo = ''): string {
  return `${mobileNo.slice(0, 3)}****${mobileNo.slice(7, 11)}`
}
