import { requirePlant } from '@/common/page/requirePlant'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useDriverauxiliaryStore } from '@/store/modules/driverauxiliary'
import type { AuxiliaryBill } from '@/store/records/auxiliaryBill'

/** Loads the auxiliary task that the previous screen selected. */
export function useAuxiliaryBill(): ShownRecord<{ bill: AuxiliaryBill }> {
  const bills = useDriverauxiliaryStore()
  return useRecord({
    load() {
      requirePlant()
      return bills.fetchAuxiliarybillByOID({ data: { filter: { auxiliaryID: bills.getDriverAuxiliaryOID } } })
    },
    held() {
      const bill = bills.getAuxiliarybillInfo
      return bill && bill.auxiliaryID === bills.getDriverAuxiliaryOID ? { bill } : undefined
    },
    known() {
      const bill = bills.getAllDriverAuxiliary.find(({ auxiliaryID }) => auxiliaryID === bills.getDriverAuxiliaryOID)
      return bill && { bill }
    },
  })
}
