let devMode = false

/**
 * Returns whether the app shows controls, messages and details for developers. The About page turns them on until the
 * next restart.
 */
export function isDevMode(): boolean {
  return devMode
}

export function setDevMode(value: boolean): void {
  devMode = value
}
