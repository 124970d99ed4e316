/** Records of one kind, found by their identifier; new ones are numbered in the order of their arrival. */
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

  /** Adds a record, which replaces one with the same identifier. */
  add(row: T): T {
    const before = this.find(row[this.key])
    if (before) this.remove(before)
    this.rows.push(row)
    this.byID.set(row[this.key], row)
    return row
  }

  remove(row: T): void {
    const at = this.rows.indexOf(row)
    if (at >= 0) this.rows.splice(at, 1)
    this.byID.delete(row[this.key])
  }

  clear(): void {
    this.rows.length = 0
    this.byID.clear()
  }

  newID(): string {
    this.count += 1
    return this.prefix + String(this.count).padStart(4, '0')
  }
}
