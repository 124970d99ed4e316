import { EditionFlags } from '@/config/editions'
import type { AppVm } from '@/store/appBus'
import type { UploadReply } from '@/store/records/file'
import { dataUrlToFile } from '@/util/dataUrl'
import { getMimeType } from '../parts/compress'
import { step } from '../parts/step'

/** Loads the token for reading and storing files; the boss editions need none. */
export const funcFetchFSToken = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'end',
  async run(root) {
    if (EditionFlags.group !== 'Boss') await root.fetchFsToken()
  },
})

/**
 * Uploads the pictures and videos of a report or of a site's confirmation in one request. If that fails, the next step
 * sends the report or confirmation without them.
 */
export const funcPutFSList = step<'putFSList'>({
  onFailure: 'continueWithResult',
  async run(root, params) {
    params.resList = undefined
    if (!params.files?.length) return
    const files = params.files.map((file) => fileOf(file))
    params.resList = await upload(root, files, params.signal)
  },
  handleFailure(_params, flow) {
    flow?.forEach(({ params }) => (params.attachmentsMissing = true))
  },
})

export const funcPutFS = step<'putFS'>({
  onFailure: 'end',
  async run(root, params) {
    params.res = await upload(root, [fileOf(params.img ?? '', 'image/jpg')])
  },
})

function upload(root: AppVm, files: File[], signal?: AbortSignal): Promise<UploadReply> {
  const formdata = new FormData()
  files.forEach((file) => formdata.append('file[]', file))
  return root.putFs({ token: root.getFstoken(), formdata, vm: root, signal })
}

/** Converts a data URL to a file with the name and type that the service expects. */
function fileOf(dataUrl: string, type = getMimeType(dataUrl)): File {
  return dataUrlToFile(dataUrl, type === 'video/mp4' ? 'video.mp4' : 'image.jpg', type)
}
