import type { Order, OrderPumpType } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'

type Check = NonNullable<Order['prdTaskCheckDetail']>[number]

interface ReadinessBlock {
  title: string
  /** Whether there is a result yet, even a negative one. */
  checked: boolean
  lines: { text: string; done: boolean }[]
  attachments: NonNullable<Check['attachments']>
}

const CONFIRMED = 'ptcds_confirmed'

/**
 * The checks before the supply starts. The first title is for a passed check, the second for one that is not passed
 * yet. If a check has `pumps`, each pump of these types is confirmed separately.
 */
const checkTypes = [
  { type: 'ptcdt_construction', titles: ['工地就绪', '工地未就绪'], pumps: undefined },
  { type: 'ptcdt_pump', titles: ['泵车就位', '泵车未就位'], pumps: ['ptpt_fixed', 'ptpt_car'] },
  { type: 'ptcdt_pipe', titles: ['接管完成', '接管未完成'], pumps: ['ptpt_fixed'] },
] as const satisfies readonly { type: string; titles: readonly string[]; pumps?: readonly OrderPumpType[] }[]

/** Returns the results of checking site, pumps and pipes before the supply starts. */
export function readinessOf(order: Order): ReadinessBlock[] {
  return checkTypes.flatMap(({ type, titles, pumps }) => {
    const status = order.prdTaskCheckStatus?.find((one) => one.type === type)
    if (!status) return []
    const check = pumps ? undefined : siteCheck(order)
    return {
      title: titles[status.state === CONFIRMED ? 0 : 1],
      checked: Boolean(status.state),
      lines: pumps ? pumpLines(order, type, pumps) : check ? [{ text: confirmation(check), done: true }] : [],
      attachments: check?.attachments ?? [],
    }
  })
}

function siteCheck({ prdTaskCheckDetail }: Order): Check | undefined {
  return prdTaskCheckDetail?.find(({ type, state }) => type === 'ptcdt_construction' && state === CONFIRMED)
}

/** A pump counts as confirmed if there is an entry for it, whatever the entry's state. */
function pumpLines(order: Order, checkType: string, pumps: readonly OrderPumpType[]): ReadinessBlock['lines'] {
  return (order.prdTaskPumpDetail ?? [])
    .filter(({ type }) => pumps.includes(type))
    .map(({ pumpSid, pumpCar }) => {
      const check = order.prdTaskCheckDetail?.find((one) => one.type === checkType && one.pumpSid === pumpSid)
      const code = pumpCar?.code ?? ''
      return check ? { text: `${code} ${confirmation(check)}`, done: true } : { text: `${code}未确认`, done: false }
    })
}

function confirmation({ checkTime, checkerUser }: Check): string {
  return `${IsoDateUtil.time2NoYearLocalTimeMinute(checkTime)} ${checkerUser?.name ?? ''}已确认`
}

/** Returns the volume and speed that the site has requested. Leaves out values that are not valid numbers. */
export function siteAmounts(order: Order): { reportCa?: number; scheduledEcph?: number } {
  const { stageConstructionCubic, estimatedConstructionSpeed } = readParams(siteCheck(order)?.params)
  return {
    ...(isAmount(stageConstructionCubic) && { reportCa: Math.trunc(Number(stageConstructionCubic)) }),
    ...(isAmount(estimatedConstructionSpeed) && { scheduledEcph: Math.trunc(Number(estimatedConstructionSpeed)) }),
  }
}

function readParams(text = '{}'): Record<string, unknown> {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {}
  }
}

function isAmount(value: unknown): boolean {
  return value != null && value !== '' && Number.isFinite(Number(value))
}
