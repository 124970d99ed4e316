import { computed, onBeforeUnmount, ref, type ComputedRef } from 'vue'
import { useAppStore } from '@/store/modules/app'
import { RequestError } from '@/store/requests/requestError'
import { showTips } from '@/store/requests/tips'
import { restOfWait } from '@/util/restOfWait'

const WAIT = 60
const SECOND = 1000

interface VcodeButton {
  label: ComputedRef<string>
  /** True during the countdown after a code was sent; until it ends no other can be requested. */
  locked: ComputedRef<boolean>
  /** Requests a code and starts the countdown once it was sent. */
  requestCode(): Promise<void>
}

/** State of the button beside a code field. `send` requests the code and may throw; false means that none was sent. */
export function useVcodeButton(send: () => Promise<unknown>): VcodeButton {
  const left = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined
  let asking = false

  let gone = false

  function countDown(): void {
    // Counts by the clock, because a phone pauses the timers while its user reads the message in another app.
    const begin = Date.now()
    left.value = WAIT
    timer = setInterval(() => {
      left.value = Math.round(restOfWait(begin, WAIT * SECOND, Date.now()) / SECOND)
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
        showTips(useAppStore(), error)
      } finally {
        asking = false
      }
    },
  }
}
