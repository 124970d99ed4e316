import { ref, watch, type Ref } from 'vue'
import { TAP_BLOCK_MS } from './blockTaps'

/** The shortest time in which users notice that a button has been replaced, read the new one and tap it. */
const READING_TIME_MS = 800

interface ChangedButtons {
  /** While this is true, the bar of the buttons needs the class `just-changed`, which makes them ignore taps. */
  justChanged: Readonly<Ref<boolean>>
  /** Call this for each `pointerdown` event of the bar. */
  onTap: () => void
}

/**
 * Ignores taps on buttons that have just appeared or changed, because they were meant for the previous ones.
 *
 * If an action takes long, users tap its button repeatedly, and don't notice at once that another one has replaced it.
 * The new button therefore ignores their taps until they pause. Each ignored tap shortens this pause, so that the button
 * works after two seconds at the latest.
 */
export function useJustChanged(buttons: () => readonly { title: string }[]): ChangedButtons {
  const justChanged = ref(false)
  let blockTime = TAP_BLOCK_MS
  let timer: ReturnType<typeof setTimeout> | undefined

  function restartTimer(): void {
    clearTimeout(timer)
    timer = setTimeout(() => (justChanged.value = false), blockTime)
  }

  watch(
    () =>
      buttons()
        .map(({ title }) => title)
        .join(),
    (_, previous) => {
      clearTimeout(timer)
      justChanged.value = true
      blockTime = previous ? READING_TIME_MS : TAP_BLOCK_MS
      // A slow phone needs a while to display the new buttons.
      requestAnimationFrame(restartTimer)
    },
    { immediate: true },
  )

  function onTap(): void {
    blockTime *= 0.8
    restartTimer()
  }

  return { justChanged, onTap }
}
