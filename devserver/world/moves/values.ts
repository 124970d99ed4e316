import { recordOf, type Fields } from '../../query'
import { text } from '../../route'

/** The records of a list; none when the value is no list. */
export function rowsOf(value: unknown): Fields[] {
  return Array.isArray(value) ? value.map(recordOf) : []
}

/** The record in a JSON text; an empty one when the text holds none. */
export function parsed(json: unknown): Fields {
  try {
    return recordOf(JSON.parse(text(json)))
  } catch {
    return {}
  }
}
