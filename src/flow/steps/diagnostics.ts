import { EditionFlags } from '@/config/editions'
import { showAlert } from '@/util/alert'
import { isDevMode } from '@/util/devMode'

/** Tells a developer on the phone itself what a step found there; in the editions for testing only. */
export function tellDeveloper(title: string, found: object): void {
  const { isTest, isDev, isTavTest } = EditionFlags
  if (isDevMode() && (isTest || isDev || isTavTest)) showAlert({ title, message: JSON.stringify(found, null, 1) })
}
