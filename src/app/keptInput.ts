import type { RouteRecordNameGeneric } from 'vue-router'
import { isSendingChange } from '@/store/requests/inFlight'
import { currentSession } from '@/store/session/session'
import { getCopy } from '@/util/values'
import { readDraftParts, restoreDraftParts } from './useDraft'

interface OpenedScreen {
  name: RouteRecordNameGeneric
  /** Its position in the browser's history. */
  position: number
}

/** The input on the screens below the open one, by their position. Never store it: it may contain passwords. */
const keptInput = new Map<number, { name: unknown; parts: Record<string, unknown> }>()
/** The session at the time of the last navigation. */
let lastSession = currentSession()

/**
 * Keeps the input of a screen from which the user opens another one, and restores it when they come back. Call this
 * after each navigation, before the previous screen is removed.
 */
export function exchangeInput(left: OpenedScreen, opened: OpenedScreen): void {
  // After a sign-in, the login page must not show the password again.
  const isNewSession = lastSession !== currentSession()
  lastSession = currentSession()
  if (isNewSession) keptInput.clear()
  const kept = keptInput.get(opened.position)
  keptInput.delete(opened.position)
  // Input that is being sent is not kept, because the user would send it again.
  if (opened.position > left.position && !isNewSession && !isSendingChange())
    keptInput.set(left.position, { name: left.name, parts: getCopy(readDraftParts()) })
  const isValid = opened.position < left.position && kept?.name === opened.name
  restoreDraftParts((isValid && kept?.parts) || {}, { isSilent: true })
}
