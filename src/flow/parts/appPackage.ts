import { platform, type FileEntry, type FileLocation } from '@/platform'
import { checkDigest, checkUpdateSource } from '@/platform/updateChecks'
import { AppBus } from '@/store/appBus'
import { useUpdateStore } from '@/store/modules/update'
import { waitForChanges } from '@/store/requests/inFlight'
import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { notifyDeveloper } from './diagnostics'

/** The file name of the package that is being downloaded, or an empty string. */
let downloadingName = ''

export function packageName(): string {
  return `kro${AppBus.vm.getAppServerVersion() ?? ''}.apk`
}

/** Tells the user if a download is already running, and returns whether it is. */
export function notifyDownloading(): boolean {
  if (downloadingName) notify('新版本正在下载，请稍后点击', 'info')
  return downloadingName !== ''
}

/** Downloads the new version, unless the phone has it already, and opens it in the installer. */
export async function autoDownloadAPK(): Promise<void> {
  if (notifyDownloading()) return
  downloadingName = packageName()
  try {
    const file = getPackageLocation(downloadingName)
    if (await platform.files.exists(file)) {
      if (LocalStore.get('downloadAPKFinish') === 'true') return await previewAPK(file)
      // The file is incomplete, because an earlier download was interrupted.
      await platform.files.remove(file)
    }
    await downloadAPK(file)
  } catch (error) {
    DebugLog.log(error)
  } finally {
    downloadingName = ''
  }
}

/**
 * Downloads the package and opens it in the installer. If the download fails or the package can't be trusted, it
 * deletes the file and offers the update again.
 */
export async function downloadAPK(file: FileLocation): Promise<void> {
  const root = AppBus.vm
  LocalStore.set('downloadAPKFinish', 'false')
  try {
    await fetchPackage(file)
    LocalStore.set('downloadAPKFinish', 'true')
  } catch (error) {
    DebugLog.log(error)
    LocalStore.remove('downloadAPKFinish')
    await platform.files.remove(file).catch(DebugLog.log)
    notify(error instanceof UntrustedPackage ? error.message : '新版本下载失败，请重试')
    return root.setIsUpdateVersion({ value: true })
  } finally {
    root.setUpdateProgressPre({ value: 0 })
  }
  await previewAPK(file)
}

/** Waits for pending changes before it opens the installer, because the installer closes the app. */
export async function previewAPK(file: FileLocation): Promise<void> {
  await waitForChanges()
  await platform.files.openWith(file, 'application/vnd.android.package-archive')
}

/** Deletes all downloaded packages except the one to keep. */
export async function funcClearApkCache(keep: string): Promise<void> {
  if (platform.device.platform !== 'Android') return
  const entries = await listFiles('externalData')
  const old = entries.filter((entry) => isPackage(entry) && entry.name.toLowerCase() !== keep.toLowerCase())
  await removeAll(old)
  const names = (list: FileEntry[]) => list.map(({ name }) => name)
  notifyDeveloper('APK', { found: names(entries), keep, deleted: names(old) })
}

/** Deletes downloaded packages and cached videos, then shows the result. */
export async function funcClearCache(): Promise<void> {
  try {
    if (platform.device.platform === 'Android') await clearAndroidFiles()
    const cachedFiles = await listFiles('cache')
    await removeAll(cachedFiles.filter(({ name, isFolder }) => !isFolder && name.toLowerCase().includes('mp4')))
    showAlert({ title: '缓存清理', message: '清除成功', kind: 'success', closesAfter: 1000 })
  } catch (error) {
    DebugLog.log(error)
    showAlert({ title: '缓存清理', message: '清除失败', kind: 'error' })
  }
}

/** Deletes the packages, and the videos that older versions of the app stored next to them. */
async function clearAndroidFiles(): Promise<void> {
  const entries = await listFiles('externalData')
  await removeAll(entries.filter(isPackage))
  for (const folder of findFolders(entries, 'files')) {
    for (const videos of findFolders(await platform.files.list(folder), 'videos')) {
      await removeAll(await platform.files.list(videos))
    }
  }
}

function findFolders(entries: FileEntry[], namePart: string): FileEntry[] {
  return entries.filter(({ name, isFolder }) => isFolder && name.includes(namePart))
}

function listFiles(directory: FileLocation['directory']): Promise<FileEntry[]> {
  return platform.files.list({ directory, path: '' })
}

/** Returns false for the package that is being downloaded, so that it's never deleted. */
function isPackage({ name, isFolder }: FileEntry): boolean {
  return !isFolder && name !== downloadingName && name.toLowerCase().includes('apk')
}

async function removeAll(entries: FileEntry[]): Promise<void> {
  await Promise.all(entries.map((entry) => platform.files.remove(entry)))
}

/** Thrown for a package with an untrusted address or a wrong digest, which must not be installed. */
class UntrustedPackage extends Error {}

async function fetchPackage(file: FileLocation): Promise<void> {
  const address = new URL(AppBus.vm.getAppDownloadUrl() ?? '').href
  if (!checkUpdateSource(address)) throw new UntrustedPackage('更新地址不可信，已停止下载')
  await platform.files.download(address, file, {
    onProgress: (fraction) => AppBus.vm.setUpdateProgressPre({ value: fraction < 1 ? 100 * fraction : 0 }),
  })
  const digest = useUpdateStore().release.data?.attachments?.[0]?.digest
  if (digest && !(await checkDigest(await platform.files.read(file), digest))) {
    throw new UntrustedPackage('安装包校验失败，请重新下载')
  }
}

function getPackageLocation(name: string): FileLocation {
  return { directory: 'externalData', path: name }
}
