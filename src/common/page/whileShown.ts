import { useAppStore } from '@/store/modules/app'
import { addLayer } from '@/util/layers'

/**
 * Covers the screen with a label while the user has to wait for something. Going back uncovers it, because on a dead
 * line the wait is long.
 */
export async function whileShown<T>(showLoadingLabel: string, work: () => Promise<T>): Promise<T> {
  const app = useAppStore()
  let covers = true
  function uncover(): void {
    removeLayer()
    if (covers) app.setIsShowLoading({ value: false })
    covers = false
  }

  app.setIsShowLoading({ value: true, showLoadingLabel })
  const removeLayer = addLayer(uncover)
  try {
    return await work()
  } finally {
    uncover()
  }
}
