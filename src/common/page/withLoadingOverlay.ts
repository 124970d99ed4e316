import { useAppStore } from '@/store/modules/app'

/** Number of the latest task. An earlier task that ends late must not hide the overlay of a later one. */
let latestTask = 0

/**
 * Shows a loading overlay until `work` is done. The user can hide it by going back, because the wait can be long on a
 * bad connection.
 */
export async function withLoadingOverlay<T>(showLoadingLabel: string, work: () => Promise<T>): Promise<T> {
  const app = useAppStore()
  const task = ++latestTask
  app.setIsShowLoading({ value: true, showLoadingLabel })
  try {
    return await work()
  } finally {
    if (task === latestTask) app.setIsShowLoading({ value: false })
  }
}
