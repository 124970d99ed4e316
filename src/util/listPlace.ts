/**
 * Keeps the scroll position for the way back. It stays with the list's own entry in the browser's history, so a list that
 * is opened anew, or below one of its rows, begins at its top.
 */
export function savePlace(): void {
  keep(document.querySelector('.scroll-container')?.scrollTop ?? 0)
}

/** Whether the user comes back to a list that he has left for one of its rows. */
export function hasPlace(): boolean {
  return keptPlace() !== undefined
}

/** The kept scroll position, once. */
export function takePlace(): number | undefined {
  const top = keptPlace()
  forgetPlace()
  return top
}

/** Makes the list begin at its top. */
export function forgetPlace(): void {
  if (hasPlace()) keep(undefined)
}

function keptPlace(): number | undefined {
  return (history.state as { listScrollTop?: number } | null)?.listScrollTop
}

function keep(listScrollTop: number | undefined): void {
  history.replaceState({ ...history.state, listScrollTop }, '')
}
