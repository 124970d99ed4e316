import { useAppStore } from '@/store/modules/app'

/** Covers the screen with a label while something runs that the user has to wait for. */
export async function whileShown<T>(showLoadingLabel: string, work: () => Promise<T>): Promise<T> {
  const app = useAppStore()
  app.setIsShowLoading({ value: true, showLoadingLabel })
  try {
    return await work()
  } finally {
    app.setIsShowLoading({ value: false })
  }
}
