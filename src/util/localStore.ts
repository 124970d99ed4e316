/** Keys removed when a session ends: after a logout, or an expired or refused sign-in. All others belong to the phone. */
const sessionKeys = [
  'token',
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
  'wantedScreens',
  'tinodeID',
  'tinodeName',
]

/** Keys that say nothing about the user, apart from the numbers that signed in on this phone. */
const deviceKeys = ['deviceUUId', 'isAgreeLicence', 'AppVersion', 'downloadAPKFinish', 'phoneNumberHistory']

/** Keys that say what a window shows. It keeps them for itself, too, because all windows share the lasting storage. */
const windowKeys = ['pageName', 'batchId']

/** The client's only lasting storage: texts that survive a restart. */
export const LocalStore = {
  set,
  get,
  readJson,
  remove,
  restore: () => sessionKeys.forEach(remove),
  restoreForChangeTenant: () => remove('curProjectForOrder'),
  restoreForDeletedAccount: () => storedKeys().forEach((key) => deviceKeys.includes(key) || remove(key)),
}

/** Values that a full or locked storage refused; they last as long as the page. */
const unsaved = new Map<string, string>()

/** Replaces the value in one step, because other tabs read it at any moment. */
function set(key: string, value: string | number | boolean): void {
  try {
    localStorage.setItem(key, String(value))
    if (windowKeys.includes(key)) sessionStorage.setItem(key, String(value))
    unsaved.delete(key)
  } catch {
    remove(key)
    unsaved.set(key, String(value))
  }
}

/** Null when nothing is stored, which is not the same as an empty text. */
function get(key: string): string | null {
  try {
    const own = windowKeys.includes(key) ? sessionStorage.getItem(key) : null
    return unsaved.get(key) ?? own ?? localStorage.getItem(key)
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

/** A stored record; null when there is none or when it fails the check. */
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
    // A storage that cannot be reached holds nothing.
  }
}
