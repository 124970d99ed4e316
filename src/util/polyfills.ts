// Functions that packages call, but that are missing in web views before version 98 and on iPhones before iOS 15.4.
import 'core-js/actual/array/at'
import 'core-js/actual/array/find-last'
import 'core-js/actual/string/replace-all'
import 'core-js/actual/structured-clone'
import 'core-js/actual/typed-array/at'

/**
 * Replaces `WeakRef` and `FinalizationRegistry`. It keeps a normal reference, because only a browser can create weak
 * ones.
 */
class StrongRef {
  constructor(private readonly target: unknown) {}
  deref(): unknown {
    return this.target
  }
  register(): void {}
  unregister(): void {}
}

for (const name of ['WeakRef', 'FinalizationRegistry'])
  if (!(name in globalThis)) Object.assign(globalThis, { [name]: StrongRef })
// The chat library creates a segmenter when it loads, but the app never uses it.
if (!('Segmenter' in Intl)) Object.assign(Intl, { Segmenter: Object })
