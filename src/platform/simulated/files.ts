import type { FileLocation, Files } from '../types'
import type { PhoneState } from './phone'

const TRANSFER_STEPS = 10

/** Simulates the phone's file system in memory. */
export function memoryFiles(state: PhoneState): Files {
  const { files } = state

  function keyOf({ directory, path }: FileLocation): string {
    return path ? `${directory}/${path}` : directory
  }

  function isFolder(key: string): boolean {
    return !key.includes('/') || files.get(key) === null
  }

  function contentOf(file: FileLocation): Blob {
    const content = files.get(keyOf(file))
    if (!content) throw new Error(`There is no file ${keyOf(file)}`)
    return content
  }

  function write(file: FileLocation, content: Blob): void {
    const key = keyOf(file)
    if (!isFolder(key.slice(0, key.lastIndexOf('/')))) throw new Error(`There is no folder for ${key}`)
    if (isFolder(key)) throw new Error(`${key} is a folder`)
    files.set(key, content)
  }

  return {
    async list(folder) {
      const key = keyOf(folder)
      if (!isFolder(key)) throw new Error(`There is no folder ${key}`)
      return [...files.keys()]
        .filter((inside) => inside.startsWith(`${key}/`) && !inside.includes('/', key.length + 1))
        .map((inside) => ({
          directory: folder.directory,
          path: inside.slice(folder.directory.length + 1),
          name: inside.slice(key.length + 1),
          isFolder: isFolder(inside),
        }))
    },

    async createFolder({ directory, path }) {
      const parts = path.split('/')
      parts.forEach((_, index) => {
        const key = keyOf({ directory, path: parts.slice(0, index + 1).join('/') })
        if (files.get(key)) throw new Error(`${key} is a file`)
        files.set(key, null)
      })
    },

    exists: async (place) => isFolder(keyOf(place)) || files.has(keyOf(place)),
    size: async (file) => contentOf(file).size,
    read: async (file) => contentOf(file),

    async remove(place) {
      const key = keyOf(place)
      if (!files.has(key)) throw new Error(`There is no ${key}`)
      for (const other of files.keys()) {
        if (other === key || other.startsWith(`${key}/`)) files.delete(other)
      }
    },

    /** Fetches the whole file, then writes it in equal steps, so that the progress is visible. */
    async download(address, file, { onProgress } = {}) {
      write(file, new Blob())
      const reply = await state.fetch(address)
      if (!reply.ok) throw new Error(`The download was answered with status ${reply.status}`)
      const content = await reply.blob()
      for (let step = 1; step <= TRANSFER_STEPS; step += 1) {
        const fraction = step / TRANSFER_STEPS
        if (state.downloadTime) await new Promise((resolve) => setTimeout(resolve, state.downloadTime / TRANSFER_STEPS))
        if (fraction > state.downloadBreaksAt) throw new Error('The transfer broke off')
        write(file, content.slice(0, Math.ceil(content.size * fraction)))
        onProgress?.(fraction)
      }
    },

    openWith: async (file) => void contentOf(file),
  }
}
