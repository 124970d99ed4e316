import { UnavailableError } from '../errors'
import type { AudioRecorder, RecordingProgress } from '../types'

const PROGRESS_INTERVAL_MS = 250

export function openRecorder(onProgress: (progress: RecordingProgress) => void): AudioRecorder {
  const player = new Audio()
  let isClosed = false
  let chunks: Blob[] = []
  let finishRecording: (() => Promise<void>) | undefined

  /** Requests the microphone. The recorder may be closed before the user answers the permission prompt. */
  async function openMicrophone(): Promise<MediaStream> {
    if (!navigator.mediaDevices) throw new UnavailableError('The microphone')
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    if (!isClosed) return stream
    release(stream)
    throw new UnavailableError('The closed recorder')
  }

  async function start(): Promise<void> {
    await finishRecording?.()
    const stream = await openMicrophone()
    const recorder = new MediaRecorder(stream)
    const meter = openMeter(stream)
    const startedAt = performance.now()
    chunks = []
    let bytes = 0
    recorder.ondataavailable = ({ data }) => {
      chunks.push(data)
      bytes += data.size
      onProgress({ seconds: Math.round((performance.now() - startedAt) / 1000), bytes, volume: meter.volume() })
    }
    const stopped = new Promise((resolve) => (recorder.onstop = resolve))
    recorder.start(PROGRESS_INTERVAL_MS)
    finishRecording = async () => {
      finishRecording = undefined
      // The recorder stops by itself when the microphone is unplugged.
      if (recorder.state !== 'inactive') recorder.stop()
      release(stream)
      await stopped
      meter.close()
    }
  }

  return {
    requestAccess: async () => release(await openMicrophone()),
    start,
    stop: async () => finishRecording?.(),
    async play() {
      await finishRecording?.()
      URL.revokeObjectURL(player.src)
      player.src = URL.createObjectURL(new Blob(chunks, { type: chunks[0]?.type }))
      await player.play()
    },
    close() {
      isClosed = true
      player.pause()
      URL.revokeObjectURL(player.src)
      void finishRecording?.()
    },
  }
}

function release(stream: MediaStream): void {
  stream.getTracks().forEach((track) => track.stop())
}

function openMeter(stream: MediaStream): { volume: () => number; close: () => void } {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  context.createMediaStreamSource(stream).connect(analyser)
  const wave = new Float32Array(analyser.fftSize)
  return {
    volume() {
      analyser.getFloatTimeDomainData(wave)
      return Math.round(Math.min(1, Math.max(...wave.map(Math.abs))) * 100)
    },
    close: () => void context.close(),
  }
}
