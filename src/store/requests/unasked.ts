let unasked = false

/** Starts something that the user has not asked for, such as a check for new messages: it never takes him elsewhere. */
export function asUnasked<T>(begin: () => T): T {
  const before = unasked
  unasked = true
  try {
    return begin()
  } finally {
    unasked = before
  }
}

/** Call it before the first `await`: afterwards it says nothing about this task. */
export function isUnasked(): boolean {
  return unasked
}
