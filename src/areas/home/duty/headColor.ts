const colors = {
  // White text could not be read on these two in the sun.
  ready: { background: 'rgba(79, 148, 205, 1)', color: 'var(--text)' },
  queuing: { background: 'rgba(42, 130, 228, 1)', color: 'var(--text)' },
  busy: { background: 'rgba(28, 86, 151, 1)' },
}

/** Colors of the head, which show a driver from afar whether there is work. */
export function headColor(state: keyof typeof colors = 'busy'): { background: string; color?: string } {
  return colors[state]
}
