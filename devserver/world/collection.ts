/** Records of one kind, which can be found by their id. */
export class Collection<T extends object> {
  readonly rows: T[] = []
  private readonly byID = new Map<unknown, T>()
  private count = 0

  constructor(
    readonly key: keyof T & string,
    private readonly prefix: string,
  ) {}

  find(id: unknown): T | undefined {
    return this.byID.get(id)
  }

  /** Adds a record, or replaces the one with the same id. */
  add(row: T): T {
    const existing = this.find(row[this.key])
    if (existing) this.remove(existing)
    this.rows.push(row)
    this.byID.set(row[this.key], row)
    return row
  }

  remove(row: T): void {
    const index = this.rows.indexOf(row)
    if (index >= 0) this.rows.splice(index, 1)
    this.byID.delete(row[this.key])
  }

  clear(): void {
    this.rows.length = 0
    this.byID.clear()
  }

  /** Returns the id for a new record, such as "task0012". */
  newID(): string {
    this.count += 1
    return this.prefix + String(this.count).padStart(4, '0')
  }
}
