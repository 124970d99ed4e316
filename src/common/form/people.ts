import type { UserRecord } from '@/store/records/user'
import { namedOptions, addSavedOptions, type Option } from './options'

/** A person as records name him. */
export interface Person {
  sid?: string
  name?: string
}

/** Whoever bears this name. Records that name nobody, and people without a name, have nothing in common. */
export function findPeopleByName(staff: readonly UserRecord[], name?: string): UserRecord[] {
  return staff.filter((one) => name && one.name === name)
}

/** People by name; those who share a name are told apart by the last digits of their phone numbers. */
export function staffOptions(staff: readonly UserRecord[], saved: readonly Person[] = []): Option<string>[] {
  return addSavedOptions(
    namedOptions(staff.map(({ id, name, mobileNo }) => ({ id, name, number: mobileNo?.slice(-4) }))),
    saved.flatMap(({ sid, name }) => (sid ? { value: sid, name: name ?? '' } : [])),
  )
}
