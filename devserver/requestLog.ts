import type { Fields } from './query'

export interface LoggedRequest {
  method: string
  /** First part of the path, such as "user"; empty for the services at the root. */
  gateway: string
  path: string
  query: Fields
  body: Fields
}

const SECRET_FIELD = /password|vcode|unlockcode|token|^pwd$/i

/** Masks secrets in the request log. Tests can still see whether a value was sent. */
export function maskSecrets(fields: Fields): Fields {
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, SECRET_FIELD.test(name) && value ? '***' : value]),
  )
}
