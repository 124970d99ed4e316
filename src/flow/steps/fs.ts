import { EditionFlags } from '@/config/editions'
import type { AppVm } from '@/store/appBus'
import type { UploadReply } from '@/store/modules/file'
import { dataUrlFile } from '@/util/dataUrl'
import { getMimeType } from './compress'
import { step } from './skeleton'

/** The token that reads and stores pictures; the boss editions have none. */
export const funcFetchFSToken = step({
  asks: false,
  reports: false,
  onFailure: 'end',
  async act(root) {
    if (EditionFlags.group !== 'Boss') await root.fetchFsToken()
  },
})

/** Uploads a report's pictures and videos in one request. The report goes out even when that fails. */
export const funcPutFSList = step({
  onFailure: 'reportAndCarryOn',
  async act(root, params) {
    params.resList = undefined
    if (!params.files?.length) return
    const files = params.files.map((file) => fileOf(file))
    params.resList = await upload(root, files)
  },
  failed(_params, flow) {
    flow?.forEach(({ params }) => (params.attachmentsMissing = true))
  },
})

export const funcPutFS = step({
  onFailure: 'end',
  async act(root, params) {
    params.res = await upload(root, [fileOf(params.img ?? '', 'image/jpg')])
  },
})

function upload(root: AppVm, files: File[]): Promise<UploadReply> {
  const formdata = new FormData()
  files.forEach((file) => formdata.append('file[]', file))
  return root.putFs({ token: root.getFstoken(), formdata, vm: root })
}

/** A data URL as the file that the service expects. */
function fileOf(dataUrl: string, type = getMimeType(dataUrl)): File {
  return dataUrlFile(dataUrl, type === 'video/mp4' ? 'video.mp4' : 'image.jpg', type)
}
