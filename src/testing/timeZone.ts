/** Tests run in the plants' time, wherever their computer stands. */
export default function setTimeZone(): void {
  process.env.TZ = 'Asia/Shanghai'
}
