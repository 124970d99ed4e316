import { isDeveloperBuild } from '@/config/editions'
import { showAlert } from '@/ui/alert'
import { isDevMode } from '@/util/devMode'

/** Shows data in an alert if a developer build runs in developer mode. */
export function notifyDeveloper(title: string, result: object): void {
  if (isDevMode() && isDeveloperBuild()) showAlert({ title, message: JSON.stringify(result, null, 1) })
}
