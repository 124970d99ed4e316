import { shallowRef, type Ref } from 'vue'
import type { PickerRow, Query, PanelConfig } from './analysis'
import { useDataLoader, type DataLoader } from '../page/useDataLoader'

const ALL = '全部'

interface ChartData<Data> {
  /** The current choices. After a failure, they return to those of the displayed data. */
  query: Readonly<Ref<Query>>
  /** The names that the picker offers, once they have loaded. */
  names: Readonly<Ref<readonly string[] | undefined>>
  loader: DataLoader<Query, { response: Data; query: Query }>
  choose: (change: Query) => Promise<void>
}

/** Loads a chart's data, immediately and after each choice. */
export function useChartData<Data>({ controls = [], initialQuery, load }: PanelConfig<Data>): ChartData<Data> {
  const picker = controls.find((row): row is PickerRow => 'names' in row)
  const selectedTabs = controls.flatMap((row) =>
    'tabs' in row ? [[row.key, row.initialValue ?? row.tabs[0]?.value ?? '']] : [],
  )
  const query = shallowRef<Query>({ ...initialQuery, ...Object.fromEntries(selectedTabs) })
  const names = shallowRef<readonly string[]>()
  let haveNamesFailed = false

  const loader = useDataLoader(async (requested: Query, signal) => {
    const chosen = picker ? await chooseName(picker, requested, signal) : requested
    const sent = picker?.all && chosen[picker.key] === ALL ? { ...chosen, [picker.key]: '' } : chosen
    return { response: await load(sent, signal), query: chosen }
  })

  /**
   * Loads the names for a picker. If this fails twice and the picker has "全部", it returns undefined instead of
   * throwing, so that the chart can still load the data for all names.
   */
  async function loadNames({ names: fetch, all }: PickerRow, others: Query, signal: AbortSignal) {
    try {
      const loaded = (await fetch(others, signal)).map(String)
      return all ? [ALL, ...loaded] : loaded
    } catch (error) {
      if (!all || !haveNamesFailed) {
        haveNamesFailed = !signal.aborted
        throw error
      }
    }
  }

  /** Loads the names if necessary. If the chosen name is no longer among them, it chooses the first one. */
  async function chooseName(picker: PickerRow, requested: Query, signal: AbortSignal): Promise<Query> {
    const { key, dependsOnOthers } = picker
    const { [key]: name = '', ...others } = requested
    if (!names.value || dependsOnOthers) {
      const loaded = await loadNames(picker, others, signal)
      if (signal.aborted) return requested
      names.value = loaded
    }
    const options = names.value ?? [ALL]
    const chosen = options.includes(name) ? name : options[0]
    return (query.value = chosen === undefined ? others : { ...others, [key]: chosen })
  }

  async function choose(change: Query): Promise<void> {
    query.value = { ...query.value, ...change }
    await loader.load(query.value)
    if (loader.failed && !loader.busy && loader.data) query.value = loader.data.query
  }
  void choose({})

  return { query, names, loader, choose }
}
