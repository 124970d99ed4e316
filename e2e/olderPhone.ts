import type { Page } from '@playwright/test'

/** APIs that packages may use although the oldest supported web views and iPhones lack them. */
const NEWER_APIS = {
  'Array.prototype': 'at findLast findLastIndex toReversed toSorted toSpliced with',
  'Uint8Array.__proto__.prototype': 'at findLast findLastIndex toReversed toSorted with',
  'String.prototype': 'at isWellFormed replaceAll toWellFormed',
  'Map.prototype': 'getOrInsert getOrInsertComputed',
  'Set.prototype': 'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union',
  Array: 'fromAsync',
  Map: 'groupBy',
  Object: 'groupBy hasOwn',
  Promise: 'any try withResolvers',
  Intl: 'DisplayNames DurationFormat Segmenter supportedValuesOf',
  AbortSignal: 'abort any timeout',
  Response: 'json',
  'Crypto.prototype': 'randomUUID',
  self: 'AggregateError FinalizationRegistry Iterator WeakRef structuredClone',
  'self.Element?.prototype': 'replaceChildren',
  'self.HTMLElement?.prototype': 'inert',
}

/** Removes these APIs from the page and its workers, so that the tests fail where an older phone would. */
export async function removeNewerApis(page: Page): Promise<void> {
  const removeApis = Object.entries(NEWER_APIS)
    .flatMap(([owner, names]) => names.split(' ').map((name) => `delete (${owner} ?? {}).${name}`))
    .join('\n')
  await page.addInitScript(`{
    ${removeApis}
    const OriginalWorker = Worker
    self.Worker = function (url) {
      const script = ${JSON.stringify(removeApis)} + '\\nimportScripts(' + JSON.stringify(new URL(url, location)) + ')'
      return new OriginalWorker(URL.createObjectURL(new Blob([script])))
    }
  }`)
}
