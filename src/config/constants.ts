const pullTexts = { triggerText: '释放更新', loadingText: '加载中...', doneText: '加载完成' }
const pullSizes = { loadedStayTime: 400, stayDistance: 50, triggerDistance: 70 }

export const SharedConstants = {
  /** Pull down to refresh; times in ms, distances in px. */
  TOP_DEFAULT_CONFIG: { pullText: '下拉刷新', ...pullTexts, failText: '没有数据可以加载', ...pullSizes },
  /** Pull up to load more. Not used: lists load more rows while the user scrolls. */
  BOTTOM_DEFAULT_CONFIG: { pullText: '上拉加载', ...pullTexts, failText: '已经到底了!', ...pullSizes },
  /** A truck that is further than this from its planned route, in metres, counts as off the route. */
  MAX_DISTANCE_TO_ROUTE: 50,
  /** Within this distance of either end of the route, in metres, a truck may leave the route. */
  MAX_DISTANCE_FROM_SITE: 1000,
  /** Timeout of sign-in requests, in ms. */
  timeout: 10000,
} as const
