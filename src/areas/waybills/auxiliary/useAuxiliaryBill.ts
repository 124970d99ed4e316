import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useDriverauxiliaryStore } from '@/store/modules/driverauxiliary'
import type { AuxiliaryBill } from '@/store/records/auxiliaryBill'

/** Loads the auxiliary task that the previous screen selected. */
export function useAuxiliaryBill(): ShownRecord<{ bill: AuxiliaryBill }> {
  const bills = useDriverauxiliaryStore()
  const refreshPlant = usePlantRefresh()
  return useRecord({
    load() {
      refreshPlant()
      return bills.fetchAuxiliarybillByOID({ data: { filter: { auxiliaryID: bills.getDriverAuxiliaryOID } } })
    },
    current() {
      const bill = bills.getAuxiliarybillInfo
      return bill && bill.auxiliaryID === bills.getDriverAuxiliaryOID ? { bill } : undefined
    },
    preview() {
      const bill = bills.getAllDriverAuxiliary.find(({ auxiliaryID }) => auxiliaryID === bills.getDriverAuxiliaryOID)
      return bill && { bill }
    },
  })
}
