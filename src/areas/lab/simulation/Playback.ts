import type { Frame } from '@/store/records/packing'
import { lastOf } from '@/util/values'

/** Seconds between two frames. */
const FRAME_TIME = 0.03
const READING_TIME = 1

/** What the screen has to do by now. */
interface Due {
  frame?: Frame
  reading: boolean
  drawing: boolean
}

/** Plays the frames of a simulation as time passes. */
export class Playback {
  private next = 0
  private readonly waited = { frame: 0, reading: 0, drawing: 0 }

  constructor(private readonly frames: readonly Frame[]) {}

  /** The frame that a shake starts from; it is never shown itself. */
  get last(): Frame {
    return lastOf(this.frames) ?? []
  }

  replay(): void {
    this.next = 0
  }

  pass(seconds: number): Due {
    const isRestorePending = (what: keyof typeof this.waited, period: number) => {
      this.waited[what] += seconds
      if (this.waited[what] < period) return false
      this.waited[what] = 0
      return true
    }
    const isPlaying = this.next < this.frames.length - 1
    return {
      frame: isRestorePending('frame', FRAME_TIME) && isPlaying ? this.frames[this.next++] : undefined,
      reading: isRestorePending('reading', READING_TIME),
      drawing: isRestorePending('drawing', FRAME_TIME),
    }
  }
}
