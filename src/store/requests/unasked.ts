let unasked = false

/** Begins what nobody has tapped for, such as a look for new messages: it takes nobody away from what he does. */
export function asUnasked<T>(begin: () => T): T {
  const before = unasked
  unasked = true
  try {
    return begin()
  } finally {
    unasked = before
  }
}

/** To be asked as soon as something begins: it tells nothing about what is under way. */
export function isUnasked(): boolean {
  return unasked
}
