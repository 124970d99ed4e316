import { LocalStore } from './localStore'

const TEXTS = 'texts'
/** Longest text, in characters, that fits into the local storage beside everything else. */
const SHORT = 500_000

/** Stands in the local storage for a text that is kept in the database. */
const LONG = 'long'

/**
 * One text of any length that outlives the page. The local storage decides, because even a page that is closing can
 * still write to it. A long text, such as one with pictures, is kept in a database, which takes time.
 */
export const LastingText = {
  async get(): Promise<unknown> {
    const text = LocalStore.get('savepoint')
    return text === LONG ? work('readonly', (texts) => texts.get(0)) : text
  },
  async set(text: string): Promise<void> {
    const mine = ++newest
    if (text.length < SHORT) return LocalStore.set('savepoint', text)
    await work('readwrite', (texts) => texts.put(text, 0))
    if (mine === newest) LocalStore.set('savepoint', LONG)
  },
  async remove(): Promise<void> {
    newest += 1
    LocalStore.remove('savepoint')
    await work('readwrite', (texts) => texts.delete(0))
  },
}

let newest = 0
let database: IDBDatabase | undefined

async function work<T>(mode: IDBTransactionMode, act: (texts: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const transaction = (database ?? (await open())).transaction(TEXTS, mode)
  const request = act(transaction.objectStore(TEXTS))
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
    // Commits at once: a page that is closing may not live until the automatic commit.
    transaction.commit()
  })
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('savepoint', 1)
    request.onupgradeneeded = () => void request.result.createObjectStore(TEXTS)
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      database = request.result
      // Phones may close the database while the client sleeps.
      database.onclose = () => (database = undefined)
      resolve(database)
    }
  })
}
