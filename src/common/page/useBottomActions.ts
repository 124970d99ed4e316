import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { ButtonTitle, StateButton } from '@/config/vocabulary/bottomButtons'
import type { BottomButton } from '@/store/modules/app'
import { useBusy } from '@/app/useBusy'
import { finishTyping } from '../form/finishTyping'

/** If it returns a promise, the buttons are disabled until that settles. It needs no catch. */
type Action = () => unknown

/**
 * Returns the bottom buttons of a screen: one for each action or, with `buttons`, those for the record's state. Buttons
 * and actions are matched by title. All buttons are disabled while an action is running.
 */
export function useBottomActions(
  actions: Partial<Record<ButtonTitle, Action>>,
  buttons: MaybeRefOrGetter<readonly StateButton[] | undefined>,
): ComputedRef<BottomButton[]>
export function useBottomActions(
  actions: MaybeRefOrGetter<Record<string, Action>>,
  buttons?: MaybeRefOrGetter<readonly { title: string }[]>,
): ComputedRef<BottomButton[]>
export function useBottomActions(
  actions: MaybeRefOrGetter<Partial<Record<string, Action>>>,
  buttons: MaybeRefOrGetter<readonly Omit<BottomButton, 'func'>[] | undefined> = () =>
    Object.keys(toValue(actions)).map((title) => ({ title })),
): ComputedRef<BottomButton[]> {
  const { busy, isRunning, run } = useBusy()

  return computed(() =>
    (toValue(buttons) ?? []).map((button) => ({
      ...button,
      func() {
        if (finishTyping()) return run(() => toValue(actions)[button.title]?.(), button.title)
      },
      loading: isRunning(button.title),
      disabled: busy.value,
    })),
  )
}
