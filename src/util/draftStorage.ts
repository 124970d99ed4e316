import { LocalStore } from './localStore'
import { randomString } from './randomString'

/** Texts with at least this number of characters are pictures or videos. */
const MIN_PICTURE_LENGTH = 10_000
/** Prefix of the database keys that replace the pictures in the draft. */
const PICTURE_KEY_PREFIX = 'stored picture '
const PICTURE_STORE = 'texts'

/** Some phones open their database late or never. */
const DATABASE_TIMEOUT_MS = 3000

/** The database key of each stored picture. A picture is stored only once, although drafts are saved often. */
const keysByPicture = new Map<string, string>()
// Another tab that removes the draft also deletes the pictures from the database, so their keys are no longer valid.
window.addEventListener('storage', ({ key, newValue }) => key === 'savepoint' && !newValue && keysByPicture.clear())
/** Writes of pictures that have not ended yet. */
const pendingWrites = new Set<Promise<unknown>>()
let database: IDBDatabase | undefined

/**
 * Stores one draft that survives a reload. Its text is in local storage, which works even while the page closes. Its
 * pictures are in a database, which takes longer.
 */
export const DraftStorage = {
  /** Returns undefined if there is no draft. Pictures that couldn't be stored or read in time are missing. */
  async get(): Promise<unknown> {
    const text = LocalStore.get('savepoint')
    if (!text) return undefined
    const pictures = new Map<unknown, string>()
    async function read(key: string): Promise<void> {
      const picture = await runWithTimeout<string>('readonly', (store) => store.get(key)).catch(() => '')
      if (!picture) return
      pictures.set(key, picture)
      keysByPicture.set(picture, key)
    }
    // Loads the pictures in parallel, so that the user waits for only one timeout if the database hangs.
    await Promise.all((text.match(/stored picture \w+/g) ?? []).map(read))
    return JSON.parse(text, (_, value) => (String(value).startsWith(PICTURE_KEY_PREFIX) ? pictures.get(value) : value))
  },
  /** Resolves when the pictures are stored, too, including those that an earlier call is still writing. */
  async set(record: object): Promise<void> {
    function storePicture(picture: string): string {
      const key = PICTURE_KEY_PREFIX + randomString(16)
      keysByPicture.set(picture, key)
      const write: Promise<unknown> = runWithTimeout('readwrite', (store) => store.put(picture, key))
        .catch(() => keysByPicture.delete(picture))
        .finally(() => pendingWrites.delete(write))
      pendingWrites.add(write)
      return key
    }
    const isPicture = (value: unknown): value is string =>
      typeof value === 'string' && value.length >= MIN_PICTURE_LENGTH
    const replacePicture = (_: string, value: unknown) =>
      isPicture(value) ? (keysByPicture.get(value) ?? storePicture(value)) : value
    LocalStore.set('savepoint', JSON.stringify(record, replacePicture))
    await Promise.all(pendingWrites)
  },
  async remove(): Promise<void> {
    LocalStore.remove('savepoint')
    keysByPicture.clear()
    await runWithTimeout('readwrite', (store) => store.clear())
  },
}

async function runWithTimeout<T>(
  mode: IDBTransactionMode,
  operation: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  return Promise.race([runTransaction(mode, operation), rejectAfterTimeout()])
}

async function runTransaction<T>(
  mode: IDBTransactionMode,
  operation: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const transaction = (database ?? (await openDatabase())).transaction(PICTURE_STORE, mode)
  const request = operation(transaction.objectStore(PICTURE_STORE))
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
    // Commits writes at once, because a closing page may not reach the automatic commit. For reads this would be too
    // early: some browser versions end the transaction before a large picture has been read.
    if (mode === 'readwrite') transaction.commit()
  })
}

function rejectAfterTimeout(): Promise<never> {
  return new Promise((_, reject) =>
    setTimeout(() => reject(new Error('the database does not answer')), DATABASE_TIMEOUT_MS),
  )
}

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('savepoint', 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(PICTURE_STORE)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      database = request.result
      // Phones may close the database while the app is in the background.
      database.onclose = () => (database = undefined)
      resolve(database)
    }
  })
}
