const GREY = '#8c8c8c'
const colors: Readonly<Record<string, string>> = { sms_pause: '#ff9300', sms_maintaining: '#ff3300' }

/** The color of a mixing line's chip: a truck at the line counts for more than the line's own state. */
export function funcRmcplantColor(state: string, queuing: boolean, loading: boolean): string {
  if (loading) return '#40d976'
  if (queuing) return '#1890ff'
  return colors[state] ?? GREY
}
