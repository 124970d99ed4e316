import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { MATERIAL_RECEIPT_STATE_NAMES } from '@/config/vocabulary/materialReceipts'
import { appendRows, emptyList, mergeRow, setRows } from '../actions/lists'
import type { CarPosition } from '../records/car'
import type {
  MaterialQueue,
  MaterialReceipt,
  MaterialReceiptBody,
  MaterialReceiptState,
  MaterialSummary,
  TicketCheck,
  TicketDictionary,
} from '../records/materialReceipt'
import { DELETED, findOutcomeByLookup, SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request } from '../requests/request'
import { RequestError } from '../requests/requestError'
import { pqeRequest, pqeRows } from '../requests/pqeRequest'
import type { SavedOption } from '../searchData'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

type Receipts = ApiEnvelope<MaterialReceipt[]>

interface ReceiptQuery {
  /** Empty for the receipts of all drivers. */
  driverMobile?: string
  state?: MaterialReceiptState | MaterialReceiptState[]
  pageNum?: number
  pageSize?: number
  /** Unix seconds, although the times of a receipt are in milliseconds. */
  startTime?: number
  endTime?: number
}

interface MaterialReceiptSearch {
  filter: { state: SavedOption[]; createTime: SavedOption[] | '' }
}

/** An open purchase of material. */
interface PurchaseRow {
  sid: string
  [field: string]: unknown
}

interface MaterialCarPayload extends Pick<ApiActionPayload, 'authorization' | 'vm'> {
  carPlateNumber: string
  /** Whether to show an error message. False if the caller has another way to get a position. */
  isShowTips?: boolean
}

/** Deliveries of raw material, for the drivers and for the plant that receives them. */
export const useMaterialdriverStore = defineStore('materialdriver', {
  state: () => ({
    materialReceipts: emptyList<MaterialReceipt>(),
    /** The driver's own deliveries that are not finished. */
    materialReceiptsForDriver: emptyList<MaterialReceipt>(),
    materialReceiptSid: '',
    materialReceiptBySid: { data: {} as { receipt?: MaterialReceipt } },
    location: {} as Partial<CarPosition>,
    todaySummary: { data: null as MaterialSummary | null },
    monthSummary: { data: null as MaterialSummary | null },
    driverQueue: { data: {} as Partial<MaterialQueue> },
    materialReceiptSearchData: { filter: { state: [], createTime: '' } } as MaterialReceiptSearch,
    purchaseList: emptyList<PurchaseRow>(),
  }),

  getters: {
    getTodaySummary: (state) => state.todaySummary.data,
    getMonthSummary: (state) => state.monthSummary.data,
    getAllMaterialReceipts: (state) => state.materialReceipts.data,
    getMaterialReceiptsTotal: (state) => state.materialReceipts.total,
    getMaterialReceiptsForDriver: (state) => state.materialReceiptsForDriver.data,
    getMaterialCarLocation: (state) => state.location,
    getMaterialReceiptSid: (state) => state.materialReceiptSid,
    getMaterialReceiptBySid: (state) => state.materialReceiptBySid.data,
    getDriverQueue: (state) => state.driverQueue.data,
    getMaterialReceiptSearchData: (state) => state.materialReceiptSearchData,
    getPurchaseList: (state) => state.purchaseList.data,
    getPurchaseListTotal: (state) => state.purchaseList.total,
  },

  actions: {
    setMaterialReceiptSid(sid: string): void {
      this.materialReceiptSid = sid
    },
    setMaterialReceiptSearchData(search: MaterialReceiptSearch): void {
      this.materialReceiptSearchData = search
    },

    setTodaySummary({ value }: Value<MaterialSummary | null>): void {
      this.todaySummary.data = value
    },
    fetchTodaySummary(payload: ApiActionPayload): Promise<MaterialSummary | null> {
      return storeResponse(requestSummary(payload), this.setTodaySummary)
    },
    setMonthSummary({ value }: Value<MaterialSummary | null>): void {
      this.monthSummary.data = value
    },
    fetchMonthSummary(payload: ApiActionPayload): Promise<MaterialSummary | null> {
      return storeResponse(requestSummary(payload), this.setMonthSummary)
    },

    setMaterialReceipts({ value }: Value<Receipts>): void {
      setRows(this.materialReceipts, value)
    },
    fetchMaterialReceipts(payload: ApiActionPayload<ReceiptQuery>): Promise<Receipts> {
      return storeResponse(requestReceipts(payload), this.setMaterialReceipts)
    },
    appendMaterialReceiptRows({ value }: Value<Receipts>): void {
      appendRows(this.materialReceipts, value)
    },
    appendMaterialReceipts(payload: ApiActionPayload<ReceiptQuery>): Promise<Receipts> {
      return storeResponse(requestReceipts(payload), this.appendMaterialReceiptRows)
    },
    setMaterialReceiptsForDriver({ value }: Value<Receipts>): void {
      this.materialReceiptsForDriver.data = value.data
    },
    fetchMaterialReceiptsForDriver(payload: ApiActionPayload<ReceiptQuery>): Promise<Receipts> {
      return storeResponse(requestReceipts(payload), this.setMaterialReceiptsForDriver)
    },

    clearMaterialReceiptBySid(): void {
      this.materialReceiptBySid.data = {}
    },
    /** Stores the receipt for its detail page, and updates its row in the lists. */
    setMaterialReceiptBySid({ value }: Value<{ receipt?: MaterialReceipt }>): void {
      this.materialReceiptBySid.data = value
      const { receipt } = value
      if (!receipt) return
      mergeRow(this.materialReceipts.data, receipt, 'sid')
      mergeRow(this.materialReceiptsForDriver.data, receipt, 'sid')
    },
    async fetchMaterialReceiptBySid(payload: ApiActionPayload<{ sid: string }>): Promise<MaterialReceipt | undefined> {
      const result = await pqeRequest<{ receipt: MaterialReceipt }>(payload, {
        url: ApiEndpoints.PQE_MATERIAL_RECEIPT_INFO_URL,
        prefix: 'materialReceipt:',
        scope: 'tenant',
        tip: 'refusals',
        readOnly: true,
        slot: 'materialReceipt',
        onFailure: () => this.clearMaterialReceiptBySid(),
      })
      this.setMaterialReceiptBySid({ value: result ?? {} })
      return result?.receipt
    },

    fetchTicketDictionary(payload: ApiActionPayload = {}): Promise<TicketDictionary | undefined> {
      return pqeRequest<TicketDictionary>(payload, {
        url: ApiEndpoints.PQE_MATERIAL_RECEIPT_DICTIONARY,
        prefix: 'materialReceipts:',
        scope: 'tenant',
        tip: false,
        readOnly: true,
        neverRefuses: true,
      })
    },
    /** Compares the data of a ticket with the plant's records. */
    checkTicket(
      payload: ApiActionPayload<{ orderSend: Record<string, string>; driver: string | undefined }>,
    ): Promise<TicketCheck | undefined> {
      return pqeRequest<TicketCheck>(payload, {
        url: ApiEndpoints.PQE_CHECK_MATERIAL_RECEIPT_URL,
        prefix: 'materialReceipts:',
        scope: 'tenant',
        readOnly: true,
      })
    },

    /** The screen shows network errors itself. */
    async createMaterialReceipts(payload: ApiActionPayload<MaterialReceiptBody>): Promise<void> {
      await pqeRequest<object>(payload, {
        url: ApiEndpoints.PQE_CREATE_MATERIAL_RECEIPT,
        prefix: 'materialReceipt:',
        scope: 'tenant',
        tip: 'refusals',
        // The truck had no open purchase before. If it has one now, the request succeeded although no response arrived.
        findOutcome: findOutcomeByLookup(async () => ((await hasPurchase(payload.data?.carSid)) ? {} : undefined)),
      })
    },
    async modifyMaterialReceiptState(
      payload: ApiActionPayload<{ sid: string; state: MaterialReceiptState }>,
    ): Promise<void> {
      await changeReceiptState(payload, ApiEndpoints.PQE_MODIFY_MATERIAL_RECEIPT_STATE, payload.data?.state)
    },
    async cancelMaterialReceipt(payload: ApiActionPayload<{ sid: string }>): Promise<void> {
      await changeReceiptState(payload, ApiEndpoints.PQE_CANCEL_MATERIAL_RECEIPT, DELETED)
    },

    /** Updates the state of a receipt in the lists and on its detail page, or removes the receipt if it was deleted. */
    updateReceiptState(sid: string, state: MaterialReceiptState | typeof DELETED): void {
      const { receipt } = this.materialReceiptBySid.data
      const changes = state === DELETED ? undefined : { state, stateContent: MATERIAL_RECEIPT_STATE_NAMES[state] }
      if (receipt?.sid === sid) this.materialReceiptBySid.data = changes ? { receipt: { ...receipt, ...changes } } : {}
      for (const list of [this.materialReceipts, this.materialReceiptsForDriver]) {
        if (changes) mergeRow(list.data, { sid, ...changes }, 'sid')
        else list.data = list.data.filter((row) => row.sid !== sid)
      }
    },

    setDriverQueue({ value }: Value<Partial<MaterialQueue>>): void {
      this.driverQueue.data = value
    },
    async fetchDriverQueue(payload: ApiActionPayload = {}): Promise<Partial<MaterialQueue>> {
      const reply = await pqeRequest<MaterialQueue>(payload, {
        url: ApiEndpoints.PQE_PURCHASE_QUEUE,
        prefix: 'summary:',
        scope: 'tenant',
        readOnly: true,
      })
      const queue = reply ?? {}
      this.setDriverQueue({ value: queue })
      return queue
    },

    setPurchaseList({ value }: Value<ApiEnvelope<PurchaseRow[]>>): void {
      setRows(this.purchaseList, value)
    },
    fetchPurchaseList(payload: ApiActionPayload<{ car: string; state: string }>): Promise<ApiEnvelope<PurchaseRow[]>> {
      const responsePromise = pqeRows<PurchaseRow>(payload, {
        url: ApiEndpoints.PQE_QUERY_PURCHASE_URL,
        prefix: 'materialdriver:',
      })
      return storeResponse(responsePromise, this.setPurchaseList)
    },

    setMaterialCarLocation({ value }: Value<CarPosition>): void {
      this.location = value
    },
    async fetchMaterialCarLocation(payload: MaterialCarPayload): Promise<CarPosition> {
      const { carPlateNumber, isShowTips = true } = payload
      const reply = await request<CarPosition>(payload, {
        url: ApiEndpoints.CAR_LAST_GNSS_INFO_URL2,
        prefix: 'materialReceipt:',
        data: { vehicleNo: carPlateNumber },
        expects: 'record',
        tip: isShowTips,
      })
      this.setMaterialCarLocation({ value: reply.data })
      return reply.data
    },
  },
})

async function requestSummary(payload: ApiActionPayload): Promise<MaterialSummary | null> {
  const reply = await pqeRequest<MaterialSummary>(payload, {
    url: ApiEndpoints.PQE_MATERIAL_RECEIPT_SUMMARY_URL,
    prefix: 'summary:',
    scope: 'tenant',
    readOnly: true,
  })
  return reply ?? null
}

function requestReceipts(payload: ApiActionPayload): Promise<Receipts> {
  return pqeRows<MaterialReceipt>(payload, {
    url: ApiEndpoints.PQE_MATERIAL_RECEIPT_LIST_URL,
    prefix: 'materialReceipts:',
    scope: 'tenant',
  })
}

async function hasPurchase(car: string | undefined): Promise<boolean> {
  const data = { car, state: 'mps_uncompleted' }
  const options = { url: ApiEndpoints.PQE_QUERY_PURCHASE_URL, prefix: 'materialdriver:' } as const
  const { total = 0 } = await pqeRows({ data }, { ...options, ...SILENT_READ })
  return total > 0
}

/** Changes a receipt's state or withdraws it. Updates the store itself, because the response lacks the receipt. */
async function changeReceiptState(
  payload: ApiActionPayload<{ sid: string }>,
  url: string,
  to: MaterialReceiptState | typeof DELETED | undefined,
): Promise<void> {
  const store = useMaterialdriverStore()
  const sid = payload.data?.sid ?? ''
  const { getMaterialReceiptBySid, getMaterialReceiptsForDriver, getAllMaterialReceipts } = store
  const shownReceipts = [getMaterialReceiptBySid.receipt, ...getMaterialReceiptsForDriver, ...getAllMaterialReceipts]
  const seen = shownReceipts.find((receipt) => receipt?.sid === sid)?.state
  const findOutcome = findTransitionOutcome({
    seen,
    to,
    read,
    show: ({ state }) => store.updateReceiptState(sid, state),
    stateOf: ({ state }) => state,
  })
  // Only the endpoint for withdrawing a receipt expects the id of the plant.
  const scope = to === DELETED ? 'tenant' : undefined
  await pqeRequest<unknown>(payload, { url, prefix: 'materialReceipt:', scope, findOutcome })
  if (to) store.updateReceiptState(sid, to)

  async function read(): Promise<{ state: MaterialReceiptState | typeof DELETED }> {
    const options = { url: ApiEndpoints.PQE_MATERIAL_RECEIPT_INFO_URL, prefix: 'materialReceipt:' } as const
    const responsePromise = pqeRequest<{ receipt?: MaterialReceipt }>(
      { data: { sid } },
      { ...options, scope: 'tenant', ...SILENT_READ },
    )
    const result = await responsePromise.catch((error: unknown) => {
      if (!(error instanceof RequestError && error.isNotFound)) throw error
    })
    return { state: result?.receipt?.state ?? DELETED }
  }
}
