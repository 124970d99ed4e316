/** Style class of a bar's buttons, by how many the bar has. */
export const BUTTON_STYLES = ['zero', 'one', 'two', 'three', 'four', 'five'] as const

/** Titles of buttons that take something back or lose it. They look like warnings, so that nobody taps them in haste. */
export const DESTRUCTIVE_TITLES = /^(撤|删除|停用|取消.)|不通过$/
