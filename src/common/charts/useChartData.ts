import { shallowRef, type Ref } from 'vue'
import type { PickerRow, Query, PanelConfig } from './analysis'
import { useAsyncData, type AsyncData } from './useAsyncData'

const ALL = '全部'

interface ChartData<A> {
  /** The current choices. After a failure, they return to those of the displayed data. */
  query: Readonly<Ref<Query>>
  /** The names that the picker offers, once they have loaded. */
  names: Readonly<Ref<readonly string[] | undefined>>
  figures: AsyncData<Query, { answer: A; query: Query }>
  choose: (change: Query) => Promise<void>
}

/** Loads a chart's data, immediately and after each choice. */
export function useChartData<A>({ controls = [], start, ask }: PanelConfig<A>): ChartData<A> {
  const picker = controls.find((row): row is PickerRow => 'names' in row)
  const first = controls.flatMap((row) => ('tabs' in row ? [[row.key, row.first ?? row.tabs[0]?.value ?? '']] : []))
  const query = shallowRef<Query>({ ...start, ...Object.fromEntries(first) })
  const names = shallowRef<readonly string[]>()
  let namesFailed = false

  const figures = useAsyncData(async (wanted: Query, signal) => {
    const chosen = picker ? await pick(picker, wanted, signal) : wanted
    const sent = picker?.all && chosen[picker.key] === ALL ? { ...chosen, [picker.key]: '' } : chosen
    return { answer: await ask(sent, signal), query: chosen }
  })

  /**
   * Loads the names for a picker. If this fails twice and the picker has "全部", it returns undefined instead of
   * throwing, so that the chart can still load the data for all names.
   */
  async function findNames({ names: fetch, all }: PickerRow, others: Query, signal: AbortSignal) {
    try {
      const found = (await fetch(others, signal)).map(String)
      return all ? [ALL, ...found] : found
    } catch (error) {
      if (!all || !namesFailed) {
        namesFailed = !signal.aborted
        throw error
      }
    }
  }

  /** Loads the names if necessary. If the chosen name is no longer among them, it chooses the first one. */
  async function pick(picker: PickerRow, wanted: Query, signal: AbortSignal): Promise<Query> {
    const { key, dependsOnOthers } = picker
    const { [key]: name = '', ...others } = wanted
    if (!names.value || dependsOnOthers) {
      const found = await findNames(picker, others, signal)
      if (signal.aborted) return wanted
      names.value = found
    }
    const offered = names.value ?? [ALL]
    const chosen = offered.includes(name) ? name : offered[0]
    return (query.value = chosen === undefined ? others : { ...others, [key]: chosen })
  }

  async function choose(change: Query): Promise<void> {
    query.value = { ...query.value, ...change }
    await figures.load(query.value)
    if (figures.failed && !figures.busy && figures.reply) query.value = figures.reply.query
  }
  void choose({})

  return { query, names, figures, choose }
}
