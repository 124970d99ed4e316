import type { UserRecord } from '@/store/modules/user'
import { namedOptions, withSaved, type Option } from './options'

/** Somebody as a record names him. */
export interface Person {
  sid?: string
  name?: string
}

/** People by name; who shares his name is told apart by the end of his number. */
export function staffOptions(staff: readonly UserRecord[], saved: readonly Person[] = []): Option<string>[] {
  return withSaved(
    namedOptions(staff.map(({ id, name, mobileNo }) => ({ id, name, number: mobileNo?.slice(-4) }))),
    saved.flatMap(({ sid, name }) => (sid ? { value: sid, name: name ?? '' } : [])),
  )
}
