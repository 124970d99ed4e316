import type { Frame } from '@/store/records/packing'
import { lastOf } from '@/util/values'

/** Seconds between two frames. */
const FRAME_TIME = 0.03
const READING_TIME = 1

/** Updates of the screen that are due. */
interface Due {
  frame?: Frame
  reading: boolean
  drawing: boolean
}

/** Plays the frames of a simulation in real time. */
export class Playback {
  private next = 0
  private readonly waited = { frame: 0, reading: 0, drawing: 0 }

  constructor(private readonly frames: readonly Frame[]) {}

  /** The last frame, from which a shake starts. It is never shown. */
  get last(): Frame {
    return lastOf(this.frames) ?? []
  }

  replay(): void {
    this.next = 0
  }

  pass(seconds: number): Due {
    const isDue = (what: keyof typeof this.waited, period: number) => {
      this.waited[what] += seconds
      if (this.waited[what] < period) return false
      this.waited[what] = 0
      return true
    }
    const isPlaying = this.next < this.frames.length - 1
    return {
      frame: isDue('frame', FRAME_TIME) && isPlaying ? this.frames[this.next++] : undefined,
      reading: isDue('reading', READING_TIME),
      drawing: isDue('drawing', FRAME_TIME),
    }
  }
}
