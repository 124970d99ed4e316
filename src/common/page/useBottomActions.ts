import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { ButtonTitle, StateButton } from '@/config/vocabulary/bottomButtons'
import type { BottomButton } from '@/store/modules/app'
import { useBusy } from '@/app/useBusy'
import { finishTyping } from '../form/finishTyping'

/** If it returns a promise, the buttons are disabled until that settles. Failed requests need no `catch`. */
type Action = () => unknown

/**
 * Creates the buttons below a screen, for the option `bottomButtons` of `useScreen`. `actions` has a function for each
 * title. By default, each action has a button. If the buttons depend on the record's state, pass them as `buttons`.
 * While an action is running, all buttons are disabled.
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
        // If this tap has made a number field correct its input, the user must tap again.
        if (finishTyping()) return run(() => toValue(actions)[button.title]?.(), button.title)
      },
      loading: isRunning(button.title),
      disabled: busy.value,
    })),
  )
}
