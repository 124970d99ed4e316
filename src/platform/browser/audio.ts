import { UnavailableError } from '../errors'
import type { Audio } from '../types'

/**
 * Plays sounds with the audio element of the root component. The first sound moves the element to the end of the page,
 * where its controls are visible while a sound plays.
 */
export const pagePlayer: Audio = {
  async unlock() {
    const player = findPlayer()
    // This fails without a source, but calling it during a touch is enough to unlock the player.
    player.play().catch(() => undefined)
    player.pause()
  },

  async play(sound, { volume }) {
    const player = findPlayer()
    release(player)
    document.body.append(player)
    player.volume = volume
    player.src = URL.createObjectURL(sound)
    player.onended = () => release(player)
    await player.play()
    player.controls = true
  },
}

function findPlayer(): HTMLAudioElement {
  const player = document.querySelector<HTMLAudioElement>('audio#audioPlayer')
  if (!player) throw new UnavailableError('Sound')
  return player
}

function release(player: HTMLAudioElement): void {
  URL.revokeObjectURL(player.src)
  player.removeAttribute('src')
  player.controls = false
}
