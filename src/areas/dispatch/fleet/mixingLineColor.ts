const GREY = '#8c8c8c'
const colors: Readonly<Record<string, string>> = { sms_pause: '#ff9300', sms_maintaining: '#ff3300' }

/** Returns the color of a mixing line. Trucks that wait or load there take precedence over the line's own state. */
export function funcRmcplantColor(state: string, queuing: boolean, loading: boolean): string {
  if (loading) return '#40d976'
  if (queuing) return '#1890ff'
  return colors[state] ?? GREY
}
