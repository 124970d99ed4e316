import { useCodereferStore } from '@/store/modules/coderefer'
import { DebugLog } from '@/util/debugLog'

/** For screens that name a pour way: the sign-in may have begun on a line that lost the list. */
export function needPourWays(): void {
  if (!pourWays().length) void useCodereferStore().fetchCodeReferPourWay().catch(DebugLog.log)
}

/** What people read for a pour way; the code itself when the server does not list it. */
export function funcGetPourTypeDispName(code: string): string {
  return pourWays().find((way) => way.code === code)?.content ?? code
}

export function funcGetPourTypeCode(name: string): string {
  return pourWays().find((way) => way.content === name)?.code ?? name
}

/** Filter choices under their positions, "全部" at 0. */
export function funcGetPourTypeFilterOptions_Object(): Record<number, { name: string; value: string }> {
  return { ...funcGetPourTypeFilterOptions_Array().map(({ title, value }) => ({ name: title, value })) }
}

export function funcGetPourTypeFilterOptions_Array(): { title: string; value: string }[] {
  return [{ title: '全部', value: 'all' }, ...pourWays().map(({ code, content }) => ({ title: content, value: code }))]
}

function pourWays() {
  return useCodereferStore().getCodeReferPourWay
}
