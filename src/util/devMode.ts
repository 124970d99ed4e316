let devMode = false

/**
 * Returns whether controls and messages for developers are shown. The About page turns them on until the next restart.
 */
export function isDevMode(): boolean {
  return devMode
}

export function setDevMode(value: boolean): void {
  devMode = value
}
