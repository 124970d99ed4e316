import type { Rmcplant } from '@/store/records/plant'
import type { InventoryRecord } from '@/store/records/statistics'

interface StockBlock {
  id: string
  name: string
  records: InventoryRecord[]
}

/** Returns the shared stock, then the stock of each mixing line that has any. Ignores stock of unknown mixing lines. */
export function stockBlocks(stock: readonly InventoryRecord[], mixingLines: readonly Rmcplant[]): StockBlock[] {
  const storedAt = (lineID: string) => stock.filter(({ mixerID }) => mixerID === lineID)
  const lineBlocks = mixingLines.map(({ mixerID, code, name }) => ({
    id: `chart${code}`,
    name,
    records: storedAt(mixerID),
  }))
  return [
    { id: 'shareChart', name: '共用库存', records: storedAt('') },
    ...lineBlocks.filter(({ records }) => records.length),
  ]
}
