import { expect, it } from 'vitest'
import { useWaybillStore } from '@/store/modules/waybill'
import { useTestStore } from '@/testing/testStore'
import { getHistoryFilter } from './getHistoryFilter'

useTestStore()

it('filters by the record that was opened last, even if the store still has the previous one', () => {
  const waybills = useWaybillStore()
  waybills.updateWaybillInfo({ value: { taskDetailID: 'before' } })
  waybills.setWaybillOID({ taskDetailID: 'opened' })
  expect(getHistoryFilter('waybillinfo', 'me').filter.$and).toContainEqual({ subtaskID: ['opened'] })
})
