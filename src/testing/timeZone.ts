/** Runs the tests in the time zone of the plants, whatever the time zone of the computer. */
export default function setTimeZone(): void {
  process.env.TZ = 'Asia/Shanghai'
}
