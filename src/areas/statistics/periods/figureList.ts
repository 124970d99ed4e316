import { StatisticsPresets } from '@/common/charts/statisticsPresets'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { StatisticsRow } from '@/store/records/statistics'
import type { FigureKind } from './figureKinds'
import { loadMissingNames, type Owner, type OwnerName } from './ownerNames'
import type { Column, Entry, PeriodList } from './periodList'
import type { Period } from './periods'

type Values = StatisticsRow['values']

/** Creates the list of a period's statistics by contract or customer, below the totals of the plant. */
export function figureList(kind: FigureKind, owner: Owner): PeriodList {
  const { figures, formats, columns, needs, routes, fetchSums = fetchPlantRow } = kind
  const names = new Map<string, OwnerName>()

  function write(values: Values = {}): [number, number] {
    return [formats[0](values[figures[0]] ?? 0), formats[1](values[figures[1]] ?? 0)]
  }

  const figureColumn = (title: string, at: number): Column => {
    return { title, holds: 'figure', width: '4.2rem', sort: `values.${figures[at]}` }
  }

  return {
    title: kind.title,
    tile: kind.tile,
    empty: kind.empty,
    views: routes[1] && { 按合同: routes[0], 按客户: routes[1] },
    columns: columns
      ? [{ title: ownerTitles[owner], holds: 'name' }, ...columns.map(figureColumn)]
      : [
          { title: '', holds: 'name' },
          { title: '', holds: 'figure' },
        ],
    sort: `-values.${figures[0]}`,
    query({ period, start, end }, sort) {
      const $or = needs?.map((figure) => ({ [`values.${figure}`]: { $gt: 0 } }))
      return { sort, filter: { ...($or && { $or }), obj: owner, period, start, end } }
    },
    refresh: kind.refresh,
    append: kind.append,
    loaded: () => kind.rows().length,
    total: kind.total,

    /** Leaves out owners without values, deleted owners, and duplicates. */
    async read(signal) {
      const rows = kind.rows()
      await loadMissingNames(
        names,
        owner,
        rows.flatMap(({ objectID }) => objectID || []),
        signal,
      )
      const shown = new Set<string>()
      const entries = rows.flatMap(({ objectID = '', values }): Entry[] => {
        const record = names.get(objectID)
        const isIdle = !figures.some((figure) => Number(values?.[figure]) > 0)
        if (!record || isIdle || shown.has(objectID)) return []
        shown.add(objectID)
        const note = kind.isNumbered ? record.contractNo : undefined
        return [{ cells: [record.name, ...kind.cells(...write(values))], note }]
      })
      return { entries }
    },

    noHeadline: kind.headline('–', '–'),
    fetchHeadline: async (period, signal) => kind.headline(...write(await fetchSums(period, signal))),
  }
}

const ownerTitles: Record<Owner, string> = { project: '工程名称', customer: '客户名称' }

const presets = {
  today: StatisticsPresets.scheduler.dailyStatisForToday,
  yesterday: StatisticsPresets.scheduler.dailyStatisForYesterday,
  month: StatisticsPresets.scheduler.monthStatisForThisYear,
  year: StatisticsPresets.scheduler.yearStatisForThisYear,
}

async function fetchPlantRow({ range }: Period, signal: AbortSignal): Promise<Values> {
  const [row] = await useStatisschedulerStore().fetchSchedulerStatis({ data: presets[range](), signal })
  return row?.values
}
