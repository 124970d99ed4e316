const colors = {
  // White text on these two backgrounds is not readable in sunlight.
  ready: { background: 'rgba(79, 148, 205, 1)', color: 'var(--text)' },
  queuing: { background: 'rgba(42, 130, 228, 1)', color: 'var(--text)' },
  busy: { background: 'rgba(28, 86, 151, 1)' },
}

/**
 * Colors of the page header, which show the user's state from a distance. The names are those of a driver's states. A
 * pumpman's header uses `queuing` on duty and `busy` off duty.
 */
export function headerColors(state: keyof typeof colors = 'busy'): { background: string; color?: string } {
  return colors[state]
}
