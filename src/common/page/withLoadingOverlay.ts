import { useAppStore } from '@/store/modules/app'

/** Number of the latest task. An earlier task that ends late must not hide the overlay of a later one. */
let newest = 0

/**
 * Shows a loading overlay until `work` is done. Going back hides the overlay, because the wait can be long on a bad
 * connection.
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
