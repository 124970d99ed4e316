import { UnavailableError } from '../errors'
import type { AudioRecorder, RecordingProgress } from '../types'

const PROGRESS_INTERVAL_MS = 250

export function openRecorder(onProgress: (progress: RecordingProgress) => void): AudioRecorder {
  const player = new Audio()
  let closed = false
  let parts: Blob[] = []
  let end: (() => Promise<void>) | undefined

  /** Requests the microphone. The recorder may be closed before the user answers the permission prompt. */
  async function listen(): Promise<MediaStream> {
    if (!navigator.mediaDevices) throw new UnavailableError('The microphone')
    const sound = await navigator.mediaDevices.getUserMedia({ audio: true })
    if (!closed) return sound
    release(sound)
    throw new UnavailableError('The closed recorder')
  }

  async function start(): Promise<void> {
    await end?.()
    const sound = await listen()
    const recorder = new MediaRecorder(sound)
    const meter = openMeter(sound)
    const begun = performance.now()
    parts = []
    let bytes = 0
    recorder.ondataavailable = ({ data }) => {
      parts.push(data)
      bytes += data.size
      onProgress({ seconds: Math.round((performance.now() - begun) / 1000), bytes, volume: meter.volume() })
    }
    const ended = new Promise((resolve) => (recorder.onstop = resolve))
    recorder.start(PROGRESS_INTERVAL_MS)
    end = async () => {
      end = undefined
      // The recorder stops by itself when the microphone is unplugged.
      if (recorder.state !== 'inactive') recorder.stop()
      release(sound)
      await ended
      meter.close()
    }
  }

  return {
    allow: async () => release(await listen()),
    start,
    stop: async () => end?.(),
    async play() {
      await end?.()
      URL.revokeObjectURL(player.src)
      player.src = URL.createObjectURL(new Blob(parts, { type: parts[0]?.type }))
      await player.play()
    },
    close() {
      closed = true
      player.pause()
      URL.revokeObjectURL(player.src)
      void end?.()
    },
  }
}

function release(sound: MediaStream): void {
  sound.getTracks().forEach((track) => track.stop())
}

function openMeter(sound: MediaStream): { volume: () => number; close: () => void } {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  context.createMediaStreamSource(sound).connect(analyser)
  const wave = new Float32Array(analyser.fftSize)
  return {
    volume() {
      analyser.getFloatTimeDomainData(wave)
      return Math.round(Math.min(1, Math.max(...wave.map(Math.abs))) * 100)
    },
    close: () => void context.close(),
  }
}
