import { isPreviousScreen } from '@/app/navigation'
import type { ScreenNavigation } from '@/app/useScreen'

/** Shows the results of the reconciled waybills. Goes back if the user has come from there, to keep their position. */
export function showResults(screen: ScreenNavigation): void {
  if (isPreviousScreen('totalreconciliation')) screen.goBack()
  // Replaces the current page, so that going back once leaves the reconciliation.
  else screen.openRoute('totalreconciliation', undefined, { replace: true })
}
