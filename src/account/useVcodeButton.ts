import { computed, onBeforeUnmount, ref, type ComputedRef } from 'vue'
import { AppBus } from '@/store/appBus'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'

const WAIT = 60
const SECOND = 1000

interface VcodeButton {
  label: ComputedRef<string>
  /** A code is on its way; another may be asked for when the count has ended. */
  locked: ComputedRef<boolean>
  /** Asks for a code and counts down once it is sent. */
  requestCode(): Promise<void>
}

/** The button beside a code field. `send` asks the server, without showing a refusal itself; false when no code went out. */
export function useVcodeButton(send: () => Promise<unknown>): VcodeButton {
  const left = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined
  let asking = false

  let gone = false

  function countDown(): void {
    // Against the clock: a phone whose user reads the message elsewhere pauses the timers.
    const end = Date.now() + WAIT * SECOND
    left.value = WAIT
    timer = setInterval(() => {
      left.value = Math.max(0, Math.round((end - Date.now()) / SECOND))
      if (!left.value) clearInterval(timer)
    }, SECOND)
  }
  onBeforeUnmount(() => {
    gone = true
    clearInterval(timer)
  })

  return {
    label: computed(() => (left.value ? `${left.value}s后重新发送` : '获取验证码')),
    locked: computed(() => left.value > 0),
    async requestCode() {
      if (asking || left.value) return
      asking = true
      try {
        const sent = await send()
        if (sent !== false && !gone) countDown()
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        // Without a connection the form stays, with what was typed.
        showTips(AppBus.vm, error)
      } finally {
        asking = false
      }
    },
  }
}
