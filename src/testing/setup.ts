import { beforeEach, vi } from 'vitest'

// Code that is loaded on demand can take longer than the usual second on a busy machine.
const { waitFor } = vi
vi.waitFor = (check, options = 15_000) => waitFor(check, options)

// Newer versions of Node have their own `localStorage`, which hides that of the test page.
globalThis.localStorage = new Storage()
beforeEach(() => localStorage.clear())
