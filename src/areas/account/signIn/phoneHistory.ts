import { reactive, type Reactive } from 'vue'
import { useCachedRef } from '@/common/page/useCachedRef'
import { LocalStore } from '@/util/localStore'

/** The number to fill in when the user returns to the login page instead of choosing a plant. Kept only in memory. */
export const useLastPhoneNumber = () => useCachedRef<string>('phone number')

interface PhoneNumberHistory {
  /** Whether the list is open. */
  visible: boolean
  /** Phone numbers in the order in which they were added. */
  number: string[]
}

/** Loads the phone numbers that the login page suggests on this device. */
export function loadPhoneHistory(): Reactive<PhoneNumberHistory> {
  const stored = LocalStore.readJson('phoneNumberHistory', isHistory)
  return reactive({ visible: false, number: stored?.number ?? [] })
}

export function addNumber(history: PhoneNumberHistory, number: string): void {
  if (!history.number.includes(number)) history.number.push(number)
  save(history)
}

export function removeNumber(history: PhoneNumberHistory, number: string): void {
  history.number = history.number.filter((entry) => entry !== number)
  save(history)
}

function save(history: PhoneNumberHistory): void {
  LocalStore.set('phoneNumberHistory', JSON.stringify(history))
}

function isHistory(value: unknown): value is PhoneNumberHistory {
  const { number } = (value ?? {}) as Partial<PhoneNumberHistory>
  return Array.isArray(number) && number.every((entry) => typeof entry === 'string')
}
