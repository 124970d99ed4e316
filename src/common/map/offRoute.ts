import { watch } from 'vue'
import { SharedConstants } from '@/config/constants'
import { speakText } from '@/flow/parts/speech'
import type { MapRoute } from '@/platform/map'
import { useSpeechStore } from '@/store/modules/speech'
import { useLoginStore } from '@/store/modules/login'
import { distanceToLine, metresBetween, type Point } from '@/util/coordinates'
import { lastOf } from '@/util/values'

/** Tells a driver aloud when he leaves the planned route, once each time. */
export function useOffRoutePrompt(truck: () => Point | undefined, route: () => MapRoute | null | undefined): void {
  if (useLoginStore().getUserRoleGroup?.name !== 'driver') return
  watch(
    () => isOffRoute(truck(), route()),
    (isOff) => isOff && void speakText({ token: useSpeechStore().getTTSToken, text: '您已偏离规划路线' }),
  )
}

/** Trucks may go any way near the plant and the site, and a route that follows no roads cannot be left. */
export function isOffRoute(truck: Point | undefined, route: MapRoute | null | undefined): boolean {
  const [start, end] = [route?.points[0], lastOf(route?.points ?? [])]
  if (!truck || !route?.onRoads || !start || !end) return false
  const isUnderWay = [start, end].every((place) => metresBetween(truck, place) > SharedConstants.MAX_DISTANCE_FROM_SITE)
  return isUnderWay && distanceToLine(truck, route.points) > SharedConstants.MAX_DISTANCE_TO_ROUTE
}
