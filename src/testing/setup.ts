import axios from 'axios'
import { beforeEach, vi } from 'vitest'

// Code that is loaded on demand can take longer than the usual second on a busy machine.
const { waitFor } = vi
vi.waitFor = (check, options = 15_000) => waitFor(check, options)

// Requests outside of `useLocalServer`, or after the end of their test, get no response. They never reach the network.
axios.defaults.adapter = () => new Promise(() => undefined)

// Newer versions of Node have their own `localStorage`, which hides that of the test page.
globalThis.localStorage = new Storage()
beforeEach(() => localStorage.clear())
