/** The style class of a bar's buttons, by their number. */
export const BUTTON_STYLES = ['zero', 'one', 'two', 'three', 'four', 'five'] as const
