let devMode = false

/** Whether developer controls and notices are shown; the About page switches them on, until the next restart. */
export function isDevMode(): boolean {
  return devMode
}

export function setDevMode(value: boolean): void {
  devMode = value
}
