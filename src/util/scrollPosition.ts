/**
 * Keeps the scroll position for the way back. It stays with the list's own entry in the browser's history, so a list that
 * is opened anew, or below one of its rows, begins at its top.
 */
export function saveScrollPosition(): void {
  writeScrollPosition(document.querySelector('.scroll-container')?.scrollTop ?? 0)
}

/** Whether the user comes back to a list that he has left for one of its rows. */
export function hasScrollPosition(): boolean {
  return readScrollPosition() !== undefined
}

/** The kept scroll position, once. */
export function takeScrollPosition(): number | undefined {
  const top = readScrollPosition()
  clearScrollPosition()
  return top
}

/** Makes the list begin at its top. */
export function clearScrollPosition(): void {
  if (hasScrollPosition()) writeScrollPosition(undefined)
}

function readScrollPosition(): number | undefined {
  return (history.state as { listScrollTop?: number } | null)?.listScrollTop
}

function writeScrollPosition(listScrollTop: number | undefined): void {
  history.replaceState({ ...history.state, listScrollTop }, '')
}
