import type { Frame } from '@/store/records/packing'
import { lastOf } from '@/util/values'

const SECONDS_PER_FRAME = 0.03
const SECONDS_PER_READING = 1

interface DueUpdates {
  /** The next frame of the simulation, if it is due. */
  frame?: Frame
  /** Whether to measure the stones again. */
  reading: boolean
  /** Whether to draw the scene again. */
  drawing: boolean
}

/** Plays the frames of a simulation in real time. */
export class Playback {
  private nextIndex = 0
  /** Seconds since each update was last due. */
  private readonly elapsed = { frame: 0, reading: 0, drawing: 0 }

  constructor(private readonly frames: readonly Frame[]) {}

  /** The last frame. The playback ends before it, and shaking the box starts from it. */
  get last(): Frame {
    return lastOf(this.frames) ?? []
  }

  replay(): void {
    this.nextIndex = 0
  }

  /** Advances the time and returns the updates that are due. */
  advance(seconds: number): DueUpdates {
    const isDue = (update: keyof typeof this.elapsed, interval: number) => {
      this.elapsed[update] += seconds
      if (this.elapsed[update] < interval) return false
      this.elapsed[update] = 0
      return true
    }
    const isPlaying = this.nextIndex < this.frames.length - 1
    return {
      frame: isDue('frame', SECONDS_PER_FRAME) && isPlaying ? this.frames[this.nextIndex++] : undefined,
      reading: isDue('reading', SECONDS_PER_READING),
      drawing: isDue('drawing', SECONDS_PER_FRAME),
    }
  }
}
