import { LocalStore } from './localStore'

/** Keeps the scroll position and the number of rows for the way back. */
export function savePlace(count = 0): void {
  LocalStore.set('listScrollTop', document.querySelector('.scroll-container')?.scrollTop ?? 0)
  LocalStore.set('listRecordCount', count)
}

/** Whether the user comes back from a row. */
export function hasPlace(): boolean {
  return Number(LocalStore.get('listRecordCount')) > 0
}

/** The next list to open takes the kept place, even if another list has kept it. */
export function takePlace(): { top: number; count: number } {
  const place = { top: Number(LocalStore.get('listScrollTop')) || 0, count: Number(LocalStore.get('listRecordCount')) }
  forgetPlace()
  return place
}

/** Makes the next list begin at its top. */
export function forgetPlace(): void {
  LocalStore.set('listScrollTop', 0)
  LocalStore.set('listRecordCount', 0)
}
