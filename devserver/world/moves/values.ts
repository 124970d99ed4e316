import { recordOf, type Fields } from '../../query'
import { text } from '../../route'

/** The records of a list in a body; none when there is no list. */
export function rowsOf(value: unknown): Fields[] {
  return Array.isArray(value) ? value.map(recordOf) : []
}

/** The record that a JSON text holds; an empty one when there is none. */
export function parsed(json: unknown): Fields {
  try {
    return recordOf(JSON.parse(text(json)))
  } catch {
    return {}
  }
}
