import { recordOf, type Fields } from '../../query'

/** The records of a list in a body; none when there is no list. */
export function rowsOf(value: unknown): Fields[] {
  return Array.isArray(value) ? value.map(recordOf) : []
}
