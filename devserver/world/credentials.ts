import { createHash } from 'node:crypto'

const MAX_FAILED_ATTEMPTS = 5
const LOCK_MINUTES = 30

interface Credential {
  password: string
  unlockCode: string
  wrong: number
  lockedUntil: number
}

/** Passwords and unlock codes, kept apart from the records that the test controls show. */
export class Credentials {
  private readonly all = new Map<string, Credential>()

  set(userID: string, password: string, unlockCode?: string): void {
    this.all.set(userID, {
      password: digest(userID, password),
      unlockCode: unlockCode ? digest(userID, unlockCode) : (this.all.get(userID)?.unlockCode ?? ''),
      wrong: 0,
      lockedUntil: 0,
    })
  }

  remove(userID: string): void {
    this.all.delete(userID)
  }

  matches(userID: string, password: string): boolean {
    return this.all.get(userID)?.password === digest(userID, password)
  }

  /** Checks a password at the time `now`. Returns the error message, or undefined if the password is correct. */
  refusal(userID: string, password: string, unlockCode: string, now: number): string | undefined {
    const own = this.all.get(userID)
    if (!own) return 'incorrect Username or Password'
    if (own.lockedUntil > now && !unlockCode) {
      const minutes = Math.ceil((own.lockedUntil - now) / 60_000)
      return own.unlockCode
        ? 'the user account has been locked, please input unlockCode'
        : `the user account has been locked, remain minutes${minutes}`
    }
    if (own.lockedUntil > now && own.unlockCode !== digest(userID, unlockCode)) return 'unlock code error'
    if (own.password === digest(userID, password)) {
      this.unlock(userID)
      return
    }
    own.wrong += 1
    if (own.wrong < MAX_FAILED_ATTEMPTS) return 'incorrect Username or Password'
    own.wrong = 0
    own.lockedUntil = now + LOCK_MINUTES * 60_000
    return 'incorrect Username or Password. the user account has been locked'
  }

  unlock(userID: string): void {
    const own = this.all.get(userID)
    if (own) Object.assign(own, { wrong: 0, lockedUntil: 0 })
  }
}

function digest(userID: string, secret: string): string {
  return createHash('sha256').update(`${userID}:${secret}`).digest('hex')
}
