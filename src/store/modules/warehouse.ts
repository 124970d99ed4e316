import { defineStore } from 'pinia'
import { auditMembers } from '../auditMembers'

const use = auditMembers('WarehouseUseReceipt')
const back = auditMembers('WarehouseBackReceipt')

/** Receipts for material that is taken from the warehouse, and for what is brought back. */
export const useWarehouseStore = defineStore('warehouse', {
  state: () => ({ ...use.state(), ...back.state() }),
  getters: { ...use.getters, ...back.getters },
  actions: { ...use.actions, ...back.actions },
})
