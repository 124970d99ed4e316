import { useAppStore } from '@/store/modules/app'

/** Counts the waits: one that ends late must not uncover the screen while the next one covers it. */
let newest = 0

/**
 * Covers the screen with a label while the user has to wait for something. Going back uncovers it, because on a dead
 * line the wait is long.
 */
export async function withLoadingOverlay<T>(showLoadingLabel: string, work: () => Promise<T>): Promise<T> {
  const app = useAppStore()
  const mine = ++newest
  app.setIsShowLoading({ value: true, showLoadingLabel })
  try {
    return await work()
  } finally {
    if (mine === newest) app.setIsShowLoading({ value: false })
  }
}
