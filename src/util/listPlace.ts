import { LocalStore } from './localStore'

/** Where the user is on the screen, and how many rows it has, for the way back. */
export function savePlace(count = 0): void {
  LocalStore.set('listScrollTop', document.querySelector('.scroll-container')?.scrollTop ?? 0)
  LocalStore.set('listRecordCount', count)
}

/** Whichever list opens next takes the kept place, whether it is its own or not. */
export function takePlace(): { top: number; count: number } {
  const place = { top: Number(LocalStore.get('listScrollTop')) || 0, count: Number(LocalStore.get('listRecordCount')) }
  forgetPlace()
  return place
}

/** The next list begins at its top. */
export function forgetPlace(): void {
  LocalStore.set('listScrollTop', 0)
  LocalStore.set('listRecordCount', 0)
}
