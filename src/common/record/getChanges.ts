import type { Change } from './RecordChanges.vue'

/** Titles of the compared fields. */
type Titles<F extends string> = Readonly<Partial<Record<F, string>>>
type Values<F extends string> = Readonly<Partial<Record<F, string | number | null>>>

/** Returns the differences between two versions of a record. */
export function getChanges<F extends string>(
  titles: Titles<F>,
  before: Values<NoInfer<F>> | undefined,
  now: Values<NoInfer<F>> | undefined,
): Change[] {
  return (Object.entries(titles) as [F, string][])
    .map(([field, title]) => ({ title, now: now?.[field] ?? undefined, before: before?.[field] ?? undefined }))
    .filter((change) => (change.now || '') !== (change.before || ''))
}

/**
 * Returns the differences between two versions of a list, such as the materials of an order. `getName` distinguishes its
 * rows. For added and removed rows, only the first field is listed.
 */
export function getRowChanges<F extends string, T extends { sid: string } & Values<F>>(
  titles: Titles<F>,
  before: readonly T[] = [],
  now: readonly T[] = [],
  getName: (row: T) => string,
): Change[] {
  const findIn = (rows: readonly T[], { sid }: T) => rows.find((row) => row.sid === sid)
  const removedRows = before.filter((row) => !findIn(now, row))
  return [...now, ...removedRows].flatMap((row) => {
    const [oldRow, newRow] = [findIn(before, row), findIn(now, row)]
    const changes = getChanges(titles, oldRow, newRow).map((change) => ({
      ...change,
      title: getName(row) + change.title,
    }))
    return oldRow && newRow ? changes : changes.slice(0, 1)
  })
}
