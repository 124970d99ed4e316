import { Capacitor } from '@capacitor/core'
import type { DownloadOptions, FileEntry, FileLocation, Files } from '../types'
import { FileOpener, Filesystem, FileTransfer } from './plugins'
import { ignoreErrorCode } from './ignoreErrorCode'

const directories = { externalData: 'EXTERNAL', cache: 'CACHE', documents: 'DOCUMENTS' } as const

/** Error codes of the plugin for a file that is missing, and for a folder that exists already. */
const MISSING = 'OS-PLUG-FILE-0008'
const EXISTS = 'OS-PLUG-FILE-0010'

export const phoneFiles: Files = {
  async list(folder) {
    const { files } = await Filesystem.readdir(resolveLocation(folder))
    return files.map(({ name, type }): FileEntry => ({
      directory: folder.directory,
      path: folder.path ? `${folder.path}/${name}` : name,
      name,
      isFolder: type === 'directory',
    }))
  },

  createFolder: (folder) =>
    Filesystem.mkdir({ ...resolveLocation(folder), recursive: true }).catch(ignoreErrorCode(EXISTS)),
  exists: async (place) => Boolean(await Filesystem.stat(resolveLocation(place)).catch(ignoreErrorCode(MISSING))),
  size: async (file) => (await Filesystem.stat(resolveLocation(file))).size,
  read: async (file) => readFile(await uriOf(file)),

  async remove(place) {
    const { type } = await Filesystem.stat(resolveLocation(place))
    if (type === 'directory') await Filesystem.rmdir({ ...resolveLocation(place), recursive: true })
    else await Filesystem.deleteFile(resolveLocation(place))
  },

  async download(address, file, { onProgress }: DownloadOptions = {}) {
    const path = await uriOf(file)
    const listener = await FileTransfer.addListener('progress', ({ url, bytes, contentLength, lengthComputable }) => {
      if (url === address && lengthComputable && contentLength > 0) onProgress?.(bytes / contentLength)
    })
    try {
      await FileTransfer.downloadFile({ url: address, path, progress: true })
    } finally {
      void listener.remove()
    }
  },

  openWith: async (file, contentType) => FileOpener.open({ filePath: await uriOf(file), contentType }),
}

/** Reads a file from the phone. */
export async function readFile(uri: string): Promise<Blob> {
  const reply = await fetch(Capacitor.convertFileSrc(uri))
  if (!reply.ok) throw new Error(`The file cannot be read: status ${reply.status}`)
  return reply.blob()
}

/** Returns the location of a recording or of a file made from one. The phone chooses where it stores these files. */
export function toMediaLocation(uri: string): FileLocation {
  return { directory: 'media', path: uri.replace(/^(file:)?\/+/, '') }
}

export async function uriOf(place: FileLocation): Promise<string> {
  const { directory, path } = resolveLocation(place)
  return directory ? (await Filesystem.getUri({ directory, path })).uri : path
}

function resolveLocation({ directory, path }: FileLocation): {
  directory?: 'EXTERNAL' | 'CACHE' | 'DOCUMENTS'
  path: string
} {
  return directory === 'media' ? { path: `file:///${path}` } : { directory: directories[directory], path }
}
