import { onTestFinished } from 'vitest'
import { EditionFlags, editionFlags, type EditionName } from '@/config/editions'

/** Runs the rest of the test as another edition. */
export function useEdition(name: EditionName): void {
  const before = { ...EditionFlags }
  Object.assign(EditionFlags, editionFlags(name))
  onTestFinished(() => void Object.assign(EditionFlags, before))
}
