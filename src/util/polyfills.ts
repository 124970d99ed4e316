// What packages call, and web views before version 98 and iPhones before iOS 15.4 lack.
import 'core-js/actual/array/at'
import 'core-js/actual/array/find-last'
import 'core-js/actual/string/replace-all'
import 'core-js/actual/structured-clone'
import 'core-js/actual/typed-array/at'

/** Only a browser can let go of what nobody else holds: here it stays as long as its holder. */
class StrongRef {
  constructor(private readonly held: unknown) {}
  deref(): unknown {
    return this.held
  }
  register(): void {}
  unregister(): void {}
}

for (const name of ['WeakRef', 'FinalizationRegistry'])
  if (!(name in globalThis)) Object.assign(globalThis, { [name]: StrongRef })
// The chat's package makes one as it loads, but gets no text to divide.
if (!('Segmenter' in Intl)) Object.assign(Intl, { Segmenter: Object })
