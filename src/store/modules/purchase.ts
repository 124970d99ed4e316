import { defineStore } from 'pinia'
import { auditMembers } from '../auditMembers'

/** Material that departments ask the plant to buy. */
export const usePurchaseStore = defineStore('purchase', auditMembers('PurchaseDemand'))
