const colors = {
  ready: 'rgba(79, 148, 205, 1)',
  queuing: 'rgba(42, 130, 228, 1)',
  busy: 'rgba(28, 86, 151, 1)',
}

/** The head of a driver's home says from afar whether there is work. */
export function headColor(state: keyof typeof colors = 'busy'): string {
  return colors[state]
}
