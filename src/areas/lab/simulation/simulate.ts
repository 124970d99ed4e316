import { CUBE_THREE_BASE } from '@/config/endpoints'
import { useLoginStore } from '@/store/modules/login'
import type { BallProp, Frame } from '@/store/records/packing'
import { requestRaw } from '@/store/requests/request'
import { toWebUrl } from '@/util/browser'
import { encodePathSegment } from '@/util/values'
import { SETTINGS } from './packing'

/**
 * Lets the service simulate dropping stones into the box, or shaking the box if there are positions to start from.
 * Returns the frames.
 */
export async function simulate(ballProps: readonly BallProp[], ballPositions?: Frame): Promise<Frame[]> {
  const path = ballPositions ? '/simulation/shake' : '/simulation'
  // If shaking fails, the screen continues with the previous frames and shows no error.
  const options = { prefix: 'lab:', authorized: false, readOnly: true, tip: !ballPositions } as const
  const address = await requestRaw<unknown>(
    { data: { settings: SETTINGS, ballProps, ballPositions } },
    {
      ...options,
      url: `${CUBE_THREE_BASE}${path}?token=${encodePathSegment(useLoginStore().getUserToken)}`,
      method: 'post',
    },
  )
  const url = toWebUrl(String(address), CUBE_THREE_BASE)
  if (!url) throw new Error('The simulation service returned no URL')
  const frames = await requestRaw<unknown>({}, { ...options, url })
  const count = ballProps.reduce((sum, ballProp) => sum + ballProp.count, 0)
  if (!areFrames(frames, count)) throw new Error('The simulation service returned no frames for these stones')
  return frames
}

function areFrames(value: unknown, count: number): value is Frame[] {
  return (
    Array.isArray(value) &&
    value.length > 0 &&
    value.every((frame) => Array.isArray(frame) && frame.length >= count && frame.every(isPosition))
  )
}

function isPosition(value: unknown): boolean {
  return Array.isArray(value) && [0, 1, 2].every((axis) => Number.isFinite(value[axis]))
}
