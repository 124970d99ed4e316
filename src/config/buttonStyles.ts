/** Style class of a bar's buttons, by how many the bar has. */
export const BUTTON_STYLES = ['zero', 'one', 'two', 'three', 'four', 'five'] as const
