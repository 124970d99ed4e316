/** The states that `KroLoading` shows. */
export const LoadState = { loading: 0, finished: 1, failed: 2 } as const
export type LoadState = (typeof LoadState)[keyof typeof LoadState]
