import { randomInt } from 'node:crypto'
import { publicRoute, GatewayError, text, type Route } from '../route'
import type { World } from '../world/world'

const RESEND_DELAY_MS = 60_000
const CODE_LIFETIME_MS = 600_000
const MAX_TRIES = 5

export const smsCodes: Route[] = [
  publicRoute('POST', 'AUTH_VCODE_URL', ({ world, body }) => {
    const mobileNo = text(body.mobileNo)
    if (!world.users.rows.some((user) => user.mobileNo === mobileNo)) throw new GatewayError('not found')
    return sendCode(world, mobileNo)
  }),
  publicRoute('POST', 'AUTH_VCODE_FOR_MOBILENO_URL', ({ world, body }) => sendCode(world, text(body.mobileNo))),
]

function sendCode(world: World, mobileNo: string): object {
  if (!mobileNo) throw new GatewayError('not found')
  const now = world.clock.now().getTime()
  const previous = world.smsCodes.find(mobileNo)
  if (previous && now - previous.sentAt < RESEND_DELAY_MS)
    throw new GatewayError('to receive a new code, wait at least 60 seconds')
  if (previous) world.smsCodes.remove(previous)
  const { code } = world.smsCodes.add({
    mobileNo,
    code: String(randomInt(100_000, 1_000_000)),
    sentAt: now,
    tries: 0,
  })
  world.log(`SMS code for ${mobileNo}: ${code}`)
  return {}
}

/**
 * Throws if the code is wrong or older than ten minutes, or after too many attempts. A code can be used more than once,
 * because users who have signed in with it may need it again to set a password.
 */
export function checkCode(world: World, mobileNo: string, code: string): void {
  const sent = world.smsCodes.find(mobileNo)
  if (!sent || world.clock.now().getTime() - sent.sentAt > CODE_LIFETIME_MS)
    throw new GatewayError('verification code error')
  if (sent.tries >= MAX_TRIES) throw new GatewayError('verification code retry too many times')
  if (sent.code === code) return
  sent.tries += 1
  throw new GatewayError('verification code error')
}
