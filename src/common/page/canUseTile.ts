import type { HomeTile } from '@/config/roles/homeTiles'
import { useRightStore } from '@/store/modules/right'

/** A user without the right to a home tile may not see its screen either, however he got there. */
export function canUseTile(tile: Pick<HomeTile, 'rightName'> | undefined): boolean {
  return !tile?.rightName || useRightStore().judgeHasRight(tile.rightName)
}
