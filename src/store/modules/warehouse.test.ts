import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useWarehouseStore } from './warehouse'

it('shows a changed receipt in its list too, and only there', () => {
  setActivePinia(createPinia())
  const warehouse = useWarehouseStore()
  warehouse.setWarehouseUseReceipts({ value: { data: [{ sid: 'a', state: 'new' }], total: 2 } })
  warehouse.appendWarehouseUseReceipts({ value: { data: [{ sid: 'b', state: 'new', remark: '急' }] } })
  warehouse.setWarehouseBackReceipts({ value: { data: [{ sid: 'b', state: 'new' }], total: 1 } })

  warehouse.setWarehouseUseReceiptInfo({ value: { sid: 'b', state: 'done' } })
  expect(warehouse.warehouseUseReceipts).toEqual({
    data: [
      { sid: 'a', state: 'new' },
      { sid: 'b', state: 'done', remark: '急' },
    ],
    total: 2,
  })
  expect(warehouse.warehouseBackReceipts.data).toEqual([{ sid: 'b', state: 'new' }])
})
