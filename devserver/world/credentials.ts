import { createHash } from 'node:crypto'

const MAX_FAILED_ATTEMPTS = 5
const LOCK_MINUTES = 30

interface Credential {
  password: string
  unlockCode: string
  failedAttempts: number
  lockedUntil: number
}

/** Hashed passwords and unlock codes. Tests can't read them through `controls.ts`, because this is no `Collection`. */
export class Credentials {
  private readonly credentials = new Map<string, Credential>()

  set(userID: string, password: string, unlockCode?: string): void {
    this.credentials.set(userID, {
      password: digest(userID, password),
      unlockCode: unlockCode ? digest(userID, unlockCode) : (this.credentials.get(userID)?.unlockCode ?? ''),
      failedAttempts: 0,
      lockedUntil: 0,
    })
  }

  remove(userID: string): void {
    this.credentials.delete(userID)
  }

  matches(userID: string, password: string): boolean {
    return this.credentials.get(userID)?.password === digest(userID, password)
  }

  /**
   * Checks a password at the time `now`, and locks the account after several wrong ones. Returns the error message, or
   * undefined if the password is accepted.
   */
  checkPassword(userID: string, password: string, unlockCode: string, now: number): string | undefined {
    const credential = this.credentials.get(userID)
    if (!credential) return 'incorrect Username or Password'
    if (credential.lockedUntil > now && !unlockCode) {
      const minutes = Math.ceil((credential.lockedUntil - now) / 60_000)
      return credential.unlockCode
        ? 'the user account has been locked, please input unlockCode'
        : `the user account has been locked, remain minutes${minutes}`
    }
    if (credential.lockedUntil > now && credential.unlockCode !== digest(userID, unlockCode)) return 'unlock code error'
    if (credential.password === digest(userID, password)) {
      this.unlock(userID)
      return
    }
    credential.failedAttempts += 1
    if (credential.failedAttempts < MAX_FAILED_ATTEMPTS) return 'incorrect Username or Password'
    credential.failedAttempts = 0
    credential.lockedUntil = now + LOCK_MINUTES * 60_000
    return 'incorrect Username or Password. the user account has been locked'
  }

  unlock(userID: string): void {
    const credential = this.credentials.get(userID)
    if (credential) Object.assign(credential, { failedAttempts: 0, lockedUntil: 0 })
  }
}

function digest(userID: string, secret: string): string {
  return createHash('sha256').update(`${userID}:${secret}`).digest('hex')
}
