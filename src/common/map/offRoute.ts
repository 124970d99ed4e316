import { watch } from 'vue'
import { SharedConstants } from '@/config/constants'
import { speakText } from '@/flow/parts/speech'
import type { MapRoute } from '@/platform/map'
import { useSpeechStore } from '@/store/modules/speech'
import { useLoginStore } from '@/store/modules/login'
import { distanceToLine, distanceBetweenPoints, type Point } from '@/util/coordinates'
import { lastOf } from '@/util/values'

/** Warns drivers by voice each time they leave the planned route. */
export function useOffRoutePrompt(truck: () => Point | undefined, route: () => MapRoute | null | undefined): void {
  if (useLoginStore().getUserRoleGroup?.name !== 'driver') return
  watch(
    () => isOffRoute(truck(), route()),
    (isOff) => isOff && void speakText({ token: useSpeechStore().getTTSToken, text: '您已偏离规划路线' }),
  )
}

/** Always false near the plant and the site, and for routes that do not follow roads. */
export function isOffRoute(truck: Point | undefined, route: MapRoute | null | undefined): boolean {
  const [start, end] = [route?.points[0], lastOf(route?.points ?? [])]
  if (!truck || !route?.onRoads || !start || !end) return false
  const isBetweenSites = [start, end].every(
    (place) => distanceBetweenPoints(truck, place) > SharedConstants.MAX_DISTANCE_FROM_SITE,
  )
  return isBetweenSites && distanceToLine(truck, route.points) > SharedConstants.MAX_DISTANCE_TO_ROUTE
}
