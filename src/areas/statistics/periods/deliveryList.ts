import { StatisticsPresets } from '@/common/charts/statisticsPresets'
import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import type { StatisticsRow } from '@/store/records/statistics'
import type { DeliveryKind } from './deliveryKinds'
import { loadMissingNames, type GroupBy, type GroupName } from './groupNames'
import type { Column, Entry, PeriodList } from './periodList'
import type { Period } from './periods'

type Values = StatisticsRow['values']

/** Creates the list of a period's statistics by project or customer, below the totals of the plant. */
export function deliveryList(kind: DeliveryKind, groupBy: GroupBy): PeriodList {
  const { valueFields, formats, columns, filterFields, routes, fetchTotals = fetchPlantRow } = kind
  const names = new Map<string, GroupName>()

  function formatValues(values: Values = {}): [number, number] {
    return [formats[0](values[valueFields[0]] ?? 0), formats[1](values[valueFields[1]] ?? 0)]
  }

  const valueColumn = (title: string, index: number): Column => {
    return { title, type: 'value', width: '4.2rem', sort: `values.${valueFields[index]}` }
  }

  return {
    title: kind.title,
    tile: kind.tile,
    empty: kind.empty,
    views: routes[1] && { 按合同: routes[0], 按客户: routes[1] },
    columns: columns
      ? [{ title: groupTitles[groupBy], type: 'name' }, ...columns.map(valueColumn)]
      : [
          { title: '', type: 'name' },
          { title: '', type: 'value' },
        ],
    sort: `-values.${valueFields[0]}`,
    query({ period, start, end }, sort) {
      const $or = filterFields?.map((field) => ({ [`values.${field}`]: { $gt: 0 } }))
      return { sort, filter: { ...($or && { $or }), obj: groupBy, period, start, end } }
    },
    refresh: kind.refresh,
    append: kind.append,
    loaded: () => kind.rows().length,
    total: kind.total,

    /** Leaves out projects or customers that have no values or have been deleted, and duplicates. */
    async read(signal) {
      const rows = kind.rows()
      await loadMissingNames(
        names,
        groupBy,
        rows.flatMap(({ objectID }) => objectID || []),
        signal,
      )
      const listedIDs = new Set<string>()
      const entries = rows.flatMap(({ objectID = '', values }): Entry[] => {
        const group = names.get(objectID)
        const isEmpty = !valueFields.some((field) => Number(values?.[field]) > 0)
        if (!group || isEmpty || listedIDs.has(objectID)) return []
        listedIDs.add(objectID)
        const note = kind.showsContractNo ? group.contractNo : undefined
        return [{ cells: [group.name, ...kind.cells(...formatValues(values))], note }]
      })
      return { entries }
    },

    placeholderHeadline: kind.headline('–', '–'),
    fetchHeadline: async (period, signal) => kind.headline(...formatValues(await fetchTotals(period, signal))),
  }
}

const groupTitles: Record<GroupBy, string> = { project: '工程名称', customer: '客户名称' }

/** The first row of each response has the totals. Despite its name, `monthStatisForThisYear` is for this month. */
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
