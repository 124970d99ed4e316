import { useCodereferStore } from '@/store/modules/coderefer'
import { retryUntilLoaded } from '../page/retryUntilLoaded'

/** Loads the pouring methods if they are missing, because the sign-in may have failed to load them. */
export function loadMissingPourWays(): void {
  if (!pourWays().length) void retryUntilLoaded(() => useCodereferStore().fetchCodeReferPourWay())()
}

/** Returns a pouring method's name, or its code if the server does not list it. Empty until the list has loaded. */
export function funcGetPourTypeDispName(code: string): string {
  return pourWays().find((way) => way.code === code)?.content ?? (pourWays().length ? code : '')
}

/** Returns a pouring method's code, or the name itself if the server does not list it. Not used by any screen. */
export function funcGetPourTypeCode(name: string): string {
  return pourWays().find((way) => way.content === name)?.code ?? name
}

/** Returns the filter options by their position, with "全部" at 0. */
export function funcGetPourTypeFilterOptions_Object(): Record<number, { name: string; value: string }> {
  return { ...funcGetPourTypeFilterOptions_Array().map(({ title, value }) => ({ name: title, value })) }
}

export function funcGetPourTypeFilterOptions_Array(): { title: string; value: string }[] {
  return [{ title: '全部', value: 'all' }, ...pourWays().map(({ code, content }) => ({ title: content, value: code }))]
}

function pourWays() {
  return useCodereferStore().getCodeReferPourWay
}
