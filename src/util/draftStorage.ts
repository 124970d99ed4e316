import { LocalStore } from './localStore'
import { randomString } from './randomString'

/** Texts from this length on, in characters, are pictures or videos. */
const MIN_PICTURE_LENGTH = 10_000
/** Stands in the record for a picture, before its key in the database. */
const PICTURE_KEY_PREFIX = 'stored picture '
const PICTURE_STORE = 'texts'

/** Some phones open their database late or never; nobody waits longer for it, in milliseconds. */
const DATABASE_TIMEOUT_MS = 3000

/** The keys of the pictures that are stored already. */
const keys = new Map<string, string>()
// Another tab that removes the record takes them all away.
window.addEventListener('storage', ({ key, newValue }) => key === 'savepoint' && !newValue && keys.clear())
let database: IDBDatabase | undefined

/**
 * One record that outlives the page. Its words lie in the local storage, to which even a closing page can write; its
 * pictures lie in a database, which takes time.
 */
export const DraftStorage = {
  /** Undefined without a record. A picture that was not stored in time is missing in it. */
  async get(): Promise<unknown> {
    const text = LocalStore.get('savepoint')
    if (!text) return undefined
    const pictures = new Map<unknown, string>()
    async function read(key: string): Promise<void> {
      const picture = await runWithTimeout<string>('readonly', (all) => all.get(key)).catch(() => '')
      if (!picture) return
      pictures.set(key, picture)
      keys.set(picture, key)
    }
    // Side by side, so that a database which hangs keeps the user waiting only once.
    await Promise.all((text.match(/stored picture \w+/g) ?? []).map(read))
    return JSON.parse(text, (_, value) => (String(value).startsWith(PICTURE_KEY_PREFIX) ? pictures.get(value) : value))
  },
  /** Resolves when the pictures are stored, too. */
  async set(record: object): Promise<void> {
    const added: Promise<unknown>[] = []
    function store(picture: string): string {
      const key = PICTURE_KEY_PREFIX + randomString(16)
      keys.set(picture, key)
      const stored = runWithTimeout('readwrite', (all) => all.put(picture, key))
      added.push(stored.catch(() => keys.delete(picture)))
      return key
    }
    const isLong = (value: unknown): value is string => typeof value === 'string' && value.length >= MIN_PICTURE_LENGTH
    const withKeys = (_: string, value: unknown) => (isLong(value) ? (keys.get(value) ?? store(value)) : value)
    LocalStore.set('savepoint', JSON.stringify(record, withKeys))
    await Promise.all(added)
  },
  async remove(): Promise<void> {
    LocalStore.remove('savepoint')
    keys.clear()
    await runWithTimeout('readwrite', (all) => all.clear())
  },
}

async function runWithTimeout<T>(mode: IDBTransactionMode, act: (all: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  return Promise.race([run(mode, act), rejectAfterTimeout()])
}

async function run<T>(mode: IDBTransactionMode, act: (all: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const transaction = (database ?? (await open())).transaction(PICTURE_STORE, mode)
  const request = act(transaction.objectStore(PICTURE_STORE))
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
    // Writes at once: a page that is closing may not live until the automatic commit. For a question this would be too
    // early, because some versions then end the transaction of a large picture before its answer is there.
    if (mode === 'readwrite') transaction.commit()
  })
}

function rejectAfterTimeout(): Promise<never> {
  return new Promise((_, reject) =>
    setTimeout(() => reject(new Error('the database does not answer')), DATABASE_TIMEOUT_MS),
  )
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('savepoint', 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(PICTURE_STORE)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      database = request.result
      // Phones may close the database while the client sleeps.
      database.onclose = () => (database = undefined)
      resolve(database)
    }
  })
}
