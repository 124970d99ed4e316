import { randomBytes } from 'node:crypto'
import { publicRoute, GatewayError, route, text, type Call, type Route } from '../route'

/** Folder of app packages, which can be downloaded without a token. */
const PUBLIC_FOLDER = 'releases'

/** Stores files in memory. Uploads and downloads need a file token in the URL. */
export const files: Route[] = [
  route('POST', 'FS_TOKEN_URL', ({ world }) => {
    const token = randomBytes(16).toString('hex')
    world.fileTokens.add(token)
    return { token }
  }),

  publicRoute('POST', 'FS_BASE_URL/fs/upload', async (call) => {
    const { world, query, body } = call
    checkFileToken(call)
    const uploads = [body['file[]']].flat().filter((file) => file instanceof Blob)
    if (uploads.length === 0) throw new GatewayError('no file found, the filename should like file1,file2,file3...')
    const storedFiles = uploads.map(async (file) => {
      const filename = 'name' in file ? text(file.name) : 'file'
      const uri = `/fs/files/${text(query.directory) || 'attachments'}/${world.files.newID()}-${filename}`
      world.files.add({ uri, filename, type: file.type, bytes: new Uint8Array(await file.arrayBuffer()) })
      return { filename, uri }
    })
    return { data: await Promise.all(storedFiles) }
  }),

  publicRoute('GET', 'FS_BASE_URL/fs/files/:directory/:name', (call) => {
    const { directory, name } = call.params
    if (directory !== PUBLIC_FOLDER) checkFileToken(call)
    const file = call.world.files.find(`/fs/files/${directory}/${name}`)
    if (!file) throw new GatewayError('not found')
    return new Response(file.bytes, { headers: { 'Content-Type': file.type || 'application/octet-stream' } })
  }),
]

function checkFileToken({ world, query }: Call): void {
  if (!world.fileTokens.has(text(query.token))) throw new GatewayError('token is expired', 401)
}
