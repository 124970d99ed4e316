import { notifyDeveloper } from '@/flow/parts/diagnostics'
import { platform, type FileLocation } from '@/platform'
import { useLoginStore } from '@/store/modules/login'
import { notify } from '@/store/notify'
import { captureContext } from '@/store/requests/context'
import { DebugLog } from '@/util/debugLog'

interface RemoteFile {
  fileURL: string
  fileName: string
}

/**
 * Saves a document on the phone. If `shouldOpen` is set, opens it, unless the user has left the screen meanwhile. Does
 * nothing in a browser.
 */
export async function funcDownloadFile(shouldOpen: boolean, file: RemoteFile): Promise<void> {
  if (platform.device.platform === 'browser') return
  const isOnScreen = captureContext({ ofScreen: true })
  try {
    if (platform.device.platform === 'Android' && !(await requestWritePermission())) {
      return notify('文档操作权限申请失败，当前文件不能预览')
    }
    const saved = await save(file)
    notifyDeveloper(file.fileName, saved)
    notify(`文件[${file.fileName}] 下载完成。`, 'success')
    if (shouldOpen && isOnScreen()) await open(file, saved).catch(DebugLog.log)
  } catch (error) {
    DebugLog.log(error)
    notify(`文件[${file.fileName}] 下载失败，请稍后再试。`)
  }
}

async function requestWritePermission(): Promise<boolean> {
  const { permissions } = platform
  try {
    if (await permissions.check('storageWriting')) return true
    if (!(await permissions.request('storageWriting'))) return false
  } catch (error) {
    DebugLog.log(error)
    return false
  }
  notify('文档操作权限申请成功', 'success')
  return true
}

/** Saves the file in a separate folder for each account. */
async function save({ fileURL, fileName }: RemoteFile): Promise<FileLocation> {
  const directory = platform.device.platform === 'iOS' ? 'documents' : 'externalData'
  const folder = `DownloadFiles/${useLoginStore().getAccountId ?? ''}`
  const target: FileLocation = { directory, path: `${folder}/${fileName.replace(/[\\/]/g, '_')}` }
  await platform.files.createFolder({ directory, path: folder })
  try {
    await platform.files.download(new URL(fileURL, location.href).href, target)
  } catch (error) {
    await platform.files.remove(target).catch(DebugLog.log)
    throw error
  }
  return target
}

function open({ fileURL }: RemoteFile, saved: FileLocation): Promise<void> {
  if (platform.device.platform === 'iOS') return platform.opener.inSystemBrowser(fileURL)
  return platform.files.openWith(saved, 'application/pdf')
}
