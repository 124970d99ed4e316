/** Returns an error handler that ignores this code of a plugin, for example the one for a user who cancels. */
export function ignoreErrorCode(code: string) {
  return (error: { code?: string }): undefined => {
    if (error.code !== code) throw error
  }
}
