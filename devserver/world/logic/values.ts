import { recordOf, type Fields } from '../../query'
import { text } from '../../route'

/** Returns the records of a list, or an empty list for any other value. */
export function rowsOf(value: unknown): Fields[] {
  return Array.isArray(value) ? value.map(recordOf) : []
}

/** Parses a JSON object. Returns an empty object for any other text. */
export function parseObject(json: unknown): Fields {
  try {
    return recordOf(JSON.parse(text(json)))
  } catch {
    return {}
  }
}
