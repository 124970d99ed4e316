import { isForTrials } from '@/config/editions'
import { showAlert } from '@/ui/alert'
import { isDevMode } from '@/util/devMode'

/** Shows developers on the phone itself what a step has found; only in test editions. */
export function notifyDeveloper(title: string, found: object): void {
  if (isDevMode() && isForTrials()) showAlert({ title, message: JSON.stringify(found, null, 1) })
}
