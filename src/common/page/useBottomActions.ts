import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { ButtonTitle, StateButton } from '@/config/vocabulary/bottomButtons'
import type { BottomButton } from '@/store/modules/app'
import { useBusy } from '@/app/useBusy'
import { finishTyping } from '../form/finishTyping'

/** A promise keeps the bar busy until it settles. One that fails needs no catch: a request has told the user by then. */
type Action = () => unknown

/**
 * The bottom buttons of a screen, for its frame. One button for each action, or the buttons of the record's state,
 * bound to the actions by their captions. While an action runs, nothing in the bar can be tapped.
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
