let devMode = false

/** Shows developer controls and notices; switched on the About page, off again after a restart. */
export function isDevMode(): boolean {
  return devMode
}

export function setDevMode(value: boolean): void {
  devMode = value
}
