/** The time when the error of each request was last shown, since the user last interacted with the page. */
const shownErrors = new Map<string, number>()
// Screen readers send a click without `pointerdown`.
for (const event of ['pointerdown', 'click']) window.addEventListener(event, () => shownErrors.clear(), true)

/** After this time a repeated error is shown again, because the data on the screen is getting old. */
const REPEAT_ERROR_AFTER_MS = 600_000

/**
 * Returns whether to show an error of this request now, and remembers that it was shown. Polling repeats the same
 * error, so it is shown again only after `REPEAT_ERROR_AFTER_MS`, or after the user has interacted with the page.
 */
export function shouldShowError(requestKey: string): boolean {
  if (Date.now() - (shownErrors.get(requestKey) ?? 0) < REPEAT_ERROR_AFTER_MS) return false
  shownErrors.set(requestKey, Date.now())
  return true
}
