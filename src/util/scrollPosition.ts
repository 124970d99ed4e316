/**
 * Saves the scroll position for when the user comes back. It's stored in the list's own history entry, so a list that
 * the user opens in any other way starts at its top.
 */
export function saveScrollPosition(): void {
  writeScrollPosition(document.querySelector('.scroll-container')?.scrollTop ?? 0)
}

/** Returns whether a position is saved for this screen. If so, the user is coming back to it. */
export function hasScrollPosition(): boolean {
  return readScrollPosition() !== undefined
}

/** Returns the saved scroll position and clears it. */
export function takeScrollPosition(): number | undefined {
  const top = readScrollPosition()
  clearScrollPosition()
  return top
}

/** Clears the saved position, so that the list starts at its top. */
export function clearScrollPosition(): void {
  if (hasScrollPosition()) writeScrollPosition(undefined)
}

function readScrollPosition(): number | undefined {
  return (history.state as { listScrollTop?: number } | null)?.listScrollTop
}

function writeScrollPosition(listScrollTop: number | undefined): void {
  history.replaceState({ ...history.state, listScrollTop }, '')
}
