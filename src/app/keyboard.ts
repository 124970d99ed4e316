import { closeTopLayer } from '@/ui/useLayer'

const STOPS = 'button:not([disabled]), input:not([disabled]), select, textarea, a[href], [tabindex="0"]'

/** Escape closes the topmost layer; Tab stays within an open dialog. */
export function followKeys(event: KeyboardEvent): void {
  // While a character is being put together, the keys belong to the input method.
  if (event.isComposing) return
  // The widget kit must not handle the same key press too: one press closes one layer.
  if (event.key === 'Escape' && closeTopLayer()) event.stopPropagation()
  if (event.key === 'Tab') keepInside(event)
}

function keepInside(event: KeyboardEvent): void {
  const dialog = dialogAround(event.target) ?? openDialogs().pop()
  if (!dialog) return
  const stops = [...dialog.querySelectorAll<HTMLElement>(STOPS)]
  const at = stops.findIndex((stop) => stop === event.target)
  const end = event.shiftKey ? 0 : stops.length - 1
  if (at >= 0 && at !== end) return
  event.preventDefault()
  stops[event.shiftKey ? stops.length - 1 : 0]?.focus()
}

function dialogAround(target: EventTarget | null): HTMLElement | undefined {
  return openDialogs().find((dialog) => target instanceof Node && dialog.contains(target))
}

/** The dialog that came last is on top; closed ones may still be in the page, but hidden. */
function openDialogs(): HTMLElement[] {
  const dialogs = [...document.querySelectorAll<HTMLElement>('[role="dialog"]:not([aria-modal="false"])')]
  return dialogs.filter((dialog) => dialog.style.display !== 'none')
}
