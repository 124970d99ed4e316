import type { HomeTile } from '@/config/roles/homeTiles'
import { useRightStore } from '@/store/modules/right'

/** Who has no right to a home tile reads nothing on its screen either, whichever way he came. */
export function mayUse(tile: Pick<HomeTile, 'rightName'> | undefined): boolean {
  return !tile?.rightName || useRightStore().judgeHasRight(tile.rightName)
}
