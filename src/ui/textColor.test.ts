import { expect, it } from 'vitest'
import { getTextColor } from './textColor'

it.each([
  ['#ff9300', 'var(--text)'],
  ['#40D976', 'var(--text)'],
  ['#8c8c8c', 'var(--text)'],
  ['#595959', '#fff'],
  ['#1e5799', '#fff'],
])('the most readable text color on %s is %s', (background, text) => expect(getTextColor(background)).toBe(text))
