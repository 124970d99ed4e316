/** Style class of the buttons in a bar, by the number of buttons. */
export const BUTTON_STYLES = ['zero', 'one', 'two', 'three', 'four', 'five'] as const

/**
 * Titles of destructive buttons. They are styled as warnings to prevent accidental taps. 取消 alone is not one of them,
 * because that button only goes back.
 */
export const DESTRUCTIVE_TITLES = /^(撤|删除|停用|取消.)|不通过$/
