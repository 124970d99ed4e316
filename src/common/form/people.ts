import type { UserRecord } from '@/store/records/user'
import { namedOptions, addSavedOptions, type Option } from './options'

/** A reference to a person in another record. */
export interface Person {
  sid?: string
  name?: string
}

/** Returns the people with this name. An empty name matches nobody, not even people without a name. */
export function findPeopleByName(staff: readonly UserRecord[], name?: string): UserRecord[] {
  return staff.filter((person) => name && person.name === name)
}

/**
 * Creates options from people. Adds the last digits of the phone number to names that are missing or not unique.
 * `saved` people can be chosen even if they are no longer on the staff.
 */
export function staffOptions(staff: readonly UserRecord[], saved: readonly Person[] = []): Option<string>[] {
  return addSavedOptions(
    namedOptions(staff.map(({ id, name, mobileNo }) => ({ id, name, number: mobileNo?.slice(-4) }))),
    saved.flatMap(({ sid, name }) => (sid ? { value: sid, name: name ?? '' } : [])),
  )
}
