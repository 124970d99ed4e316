/** Keys that are removed when the session ends, whether the user signs out or it expires. All others remain. */
const sessionKeys = [
  'token',
  'renewedToken',
  'expire',
  'accountOID',
  'tid',
  'tname',
  'curProjectForOrder',
  'lastReportForWaybill',
  'lastReportForAuxiliarybill',
  'lastReportForPumpTask',
  'lastReportForPumpTaskStandby',
  'lastReportForPipeTask',
  'lastReportForPipeTaskStandby',
  'lastReportForOrder',
  'lastAlterForOrder',
  'lastReportCubic',
  'lastReportStageCubic',
  'lastReportAmount',
  'lastReportResume',
  'lastReportReturn',
  'lastReportForCar',
  'activeOrderInfo',
  'activePumpTaskInfo',
  'reconciledWaybills',
  'wantedScreens',
  'tinodeID',
  'tinodeName',
]

/**
 * Keys that remain after an account is deleted. Apart from the phone numbers used on this device, they aren't personal.
 */
const deviceKeys = ['deviceUUId', 'isAgreeLicence', 'AppVersion', 'downloadAPKFinish', 'phoneNumberHistory']

/** Keys that describe what a tab shows. Each tab also keeps its own value, because all tabs share the local storage. */
const tabKeys = ['pageName', 'batchId']

/**
 * The app's persistent storage. All values are texts. `restore` and its variants reset the storage: they remove the
 * keys that are no longer valid after the user has signed out, switched plants or deleted their account.
 */
export const LocalStore = {
  set,
  get,
  readJson,
  remove,
  restore: () => sessionKeys.forEach(remove),
  restoreForChangeTenant: () => ['curProjectForOrder', 'reconciledWaybills'].forEach(remove),
  restoreForDeletedAccount: () => storedKeys().forEach((key) => deviceKeys.includes(key) || remove(key)),
}

/** Values that couldn't be saved because the storage is full or blocked. They are kept until the page closes. */
const unsaved = new Map<string, string>()

/** Replaces the value in one step, because other tabs may read it at any time. */
function set(key: string, value: string | number | boolean): void {
  try {
    localStorage.setItem(key, String(value))
    if (tabKeys.includes(key)) sessionStorage.setItem(key, String(value))
    unsaved.delete(key)
  } catch {
    remove(key)
    unsaved.set(key, String(value))
  }
}

/** Returns null if nothing is stored, which is different from an empty text. */
function get(key: string): string | null {
  try {
    // `unsaved` comes first, because the other two throw an error if the browser blocks them.
    const isTabKey = tabKeys.includes(key)
    return unsaved.get(key) ?? (isTabKey ? sessionStorage.getItem(key) : null) ?? localStorage.getItem(key)
  } catch {
    return null
  }
}

function storedKeys(): string[] {
  try {
    return [...unsaved.keys(), ...Object.keys(localStorage)]
  } catch {
    return [...unsaved.keys()]
  }
}

/** Returns a stored record, or null if there is none or it fails the check. */
function readJson<T>(key: string, check: (value: unknown) => value is T): T | null {
  try {
    const value: unknown = JSON.parse(get(key) ?? 'null')
    return check(value) ? value : null
  } catch {
    return null
  }
}

function remove(key: string): void {
  unsaved.delete(key)
  try {
    localStorage.removeItem(key)
    sessionStorage.removeItem(key)
  } catch {
    // If the storage is blocked, there is nothing to remove.
  }
}
