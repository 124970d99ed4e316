import { shallowRef, type Ref } from 'vue'
import type { PickerRow, Query, Question } from './analysis'
import { useAsyncData, type Figures } from './useAsyncData'

const ALL = '全部'

interface Answer<A> {
  /** The current choices; after a failure they go back to those of the figures shown. */
  query: Readonly<Ref<Query>>
  /** The names that the picker offers, once they have loaded. */
  names: Readonly<Ref<readonly string[] | undefined>>
  figures: Figures<Query, { answer: A; query: Query }>
  choose: (change: Query) => Promise<void>
}

/** Loads a chart's figures, at once and after each choice. */
export function useChartData<A>({ controls = [], start, ask }: Question<A>): Answer<A> {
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

  /** Where "全部" can be chosen, names that fail twice keep nobody from the figures of all. */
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

  /** If the chosen name is no longer offered, the first one takes its place. */
  async function pick(picker: PickerRow, wanted: Query, signal: AbortSignal): Promise<Query> {
    const { key, anew } = picker
    const { [key]: name = '', ...others } = wanted
    if (!names.value || anew) {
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
