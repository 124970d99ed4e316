/** Makes nothing of a plugin's error with this code, such as the user's backing out. */
export function unless(code: string) {
  return (error: { code?: string }): undefined => {
    if (error.code !== code) throw error
  }
}
