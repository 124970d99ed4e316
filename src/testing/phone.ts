import { onTestFinished, vi } from 'vitest'
import { platform, setPlatform } from '@/platform'
import { simulatedPhone, type PhoneState, type SimulatedPhone } from '@/platform/simulated/phone'

/** Runs the rest of the test on a simulated phone. */
export function usePhone(settings: Partial<PhoneState> = {}): SimulatedPhone {
  const before = platform
  onTestFinished(() => void setPlatform(before))
  return setPlatform(simulatedPhone(settings))
}

/** Records the texts that the device speaks during the rest of the test. */
export function recordSpeech(): string[] {
  const spoken: string[] = []
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
  vi.stubGlobal('speechSynthesis', { speak: ({ text }: SpeechSynthesisUtterance) => spoken.push(text) })
  onTestFinished(() => void vi.unstubAllGlobals())
  return spoken
}
