import type { HomeTile } from '@/config/roles/homeTiles'
import { useRightStore } from '@/store/modules/right'

/** Whether the user has the right to a home tile. Without it, they may not see its screen either. */
export function canUseTile(tile: Pick<HomeTile, 'rightName'> | undefined): boolean {
  return !tile?.rightName || useRightStore().judgeHasRight(tile.rightName)
}
