/** Ignores a plugin's error with this code, such as the one for a user who backs out. */
export function ignoreErrorCode(code: string) {
  return (error: { code?: string }): undefined => {
    if (error.code !== code) throw error
  }
}
