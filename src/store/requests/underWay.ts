const actions = new Set<Promise<unknown>>()
let ended = 0

/** Follows what the user does until it has ended, also when he has left the screen. */
export function followAction(action: Promise<unknown>): void {
  const end = () => {
    actions.delete(action)
    ended += 1
  }
  actions.add(action)
  action.then(end, end)
}

/** Whether something that the user did is still on its way. */
export function isActing(): boolean {
  return actions.size > 0
}

/** Grows with each action: figures of before it may be old. */
export function actionsEnded(): number {
  return ended
}

/** For a screen that shows what the last one was changing when the user left it. */
export function afterActions(next: () => unknown): void {
  let isDue = false
  // A button's work and the request inside it end together: that is one change.
  function follow(): void {
    if (isDue) return
    isDue = true
    setTimeout(() => {
      isDue = false
      next()
    })
  }
  for (const action of actions) action.then(follow, follow)
}
