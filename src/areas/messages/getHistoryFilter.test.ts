import { expect, it } from 'vitest'
import { useWaybillStore } from '@/store/modules/waybill'
import { useShell } from '@/testing/shell'
import { getHistoryFilter } from './getHistoryFilter'

useShell()

it('tells of the record that was opened last, though the store still has the one before', () => {
  const waybills = useWaybillStore()
  waybills.updateWaybillInfo({ value: { taskDetailID: 'before' } })
  waybills.setWaybillOID({ taskDetailID: 'opened' })
  expect(getHistoryFilter('waybillinfo', 'me').filter.$and).toContainEqual({ subtaskID: ['opened'] })
})
