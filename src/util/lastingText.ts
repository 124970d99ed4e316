import { LocalStore } from './localStore'

const TEXTS = 'texts'
/** Characters that the local storage has room for beside all else. */
const SHORT = 500_000

/** Stands in the local storage for a text that is in the database. */
const LONG = 'long'

/**
 * One text of any length that outlives the page. The local storage decides: it is at once what it is told, even by a page
 * that is just going. A long text, such as one with pictures, lies in a database, which takes its time.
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
    // Of a page that is gone nobody would end it.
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
      // Phones take storage away while the client sleeps.
      database.onclose = () => (database = undefined)
      resolve(database)
    }
  })
}
