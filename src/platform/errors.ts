/** The device doesn't support the requested feature. */
export class UnavailableError extends Error {
  override name = 'Unavailable'

  constructor(ability: string) {
    super(`${ability} is not available on this device`)
  }
}

/**
 * New screens can't be loaded. The code is -1 if the manifest that describes them is missing or invalid, -2 if their
 * address is not trusted, and -3 if their download has failed.
 */
export class HotUpdateError extends Error {
  override name = 'HotUpdateError'

  constructor(
    readonly code: number,
    readonly description: string,
  ) {
    super(`${code} ${description}`)
  }
}
