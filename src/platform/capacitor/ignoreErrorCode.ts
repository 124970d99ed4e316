/** Returns an error handler that ignores a plugin's errors with this code, for example when the user cancels. */
export function ignoreErrorCode(code: string) {
  return (error: { code?: string }): undefined => {
    if (error.code !== code) throw error
  }
}
