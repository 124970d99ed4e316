/** The device doesn't support the requested feature. */
export class UnavailableError extends Error {
  override name = 'Unavailable'

  constructor(ability: string) {
    super(`${ability} is not available on this device`)
  }
}

export class HotUpdateError extends Error {
  override name = 'HotUpdateError'

  constructor(
    readonly code: number,
    readonly description: string,
  ) {
    super(`${code} ${description}`)
  }
}
