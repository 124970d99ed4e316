import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { emptyList, setRows } from '../actions/lists'
import type {
  ClassificationInfo,
  ClassifyInfo,
  GravelSizeInfo,
  LearingPicBatch,
  LearingPicBatchBody,
  LearingPicBatchInfo,
  LearingPicRecord,
  ScreenInfo,
  SieveSum,
} from '../records/aggregate'
import type { PlantProportions, PrdTaskProportion, RecipeBody } from '../records/recipe'
import { CONFIRM_RESEND } from '../requests/createRequests'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { requestRaw, type RequestOptions } from '../requests/request'
import { pqeReply, pqeRequest, type PqeEnvelope, type PqeOptions } from '../requests/pqeRequest'
import { emptySearch, type SearchFilterData } from '../searchData'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import { useLoginStore } from './login'
import { RECIPE_STATE_NAMES, type RecipeState } from '@/config/vocabulary/recipes'

/** Mix designs by mixing line. */
type Recipes = Record<string, PlantProportions>
type SysCodes = { code: string; content: string }[]
type Batches = ApiEnvelope<LearingPicBatch[]>
type NewBatch = { data: { batchId: string; sort: number } }

interface BatchQuery {
  limit?: number
  offset?: number
  stoneType?: string
  timeStart?: string | number
  timeEnd?: string | number
  /** True to load only the batches that were recognized successfully. */
  showEffective?: boolean | string
}

/** Laboratory: the mix designs of orders, and the image recognition of aggregates. */
export const useLabStore = defineStore('lab', {
  state: () => ({
    /** The mix designs of one order. It has nothing to do with waybills, whose names also contain `taskDetail`. */
    prdTaskDetail: { data: [] as PqeEnvelope<Recipes> | never[] },
    /** Settings of the service. */
    contentSysCode: { data: [] as PqeEnvelope<SysCodes> | never[] },
    proportionScheduleSearchData: emptySearch('state', 'arrangeTime'),

    classifyInfo: null as ClassifyInfo | null,
    classificationInfo: null as ClassificationInfo | null,
    /** Result for the picture that was recognized last. */
    gravelSizeInfoChart: null as GravelSizeInfo | null,
    /** Response to the last creation of a batch. */
    createLearingPicBatch: null as NewBatch | null,
    /** Response to the last update of a batch. */
    updatedLearingPicBatch: undefined as unknown,
    /** The list of batches. */
    searchLearingPicBatch: emptyList<LearingPicBatch>(),
    learingPicBatchInfo: null as LearingPicBatchInfo | null,
    learingPicBatchSearchData: emptySearch('type', 'createTime', 'result'),
    screenInfo: { data: [] as { data: ScreenInfo[] } | never[] },
    /** Response to the last removal of a picture, with the new totals of its batch. */
    learingPicRecord: null as GravelSizeInfo | null,
  }),

  getters: {
    getPrdTaskDetail: (state) => state.prdTaskDetail.data,
    getContentSysCode: (state) => state.contentSysCode.data,
    getProportionScheduleSearchData: (state) => state.proportionScheduleSearchData,
    getClassifyInfo: (state) => state.classifyInfo,
    getClassificationInfo: (state) => state.classificationInfo,
    getGravelSizeInfoChart: (state) => state.gravelSizeInfoChart,
    getCreateLearingPicBatch: (state) => state.createLearingPicBatch,
    getUpdateLearingPicBatch: (state) => state.updatedLearingPicBatch,
    getAllSearchLearingPicBatch: (state) => state.searchLearingPicBatch.data,
    getSearchLearingPicBatchTotal: (state) => state.searchLearingPicBatch.total,
    getLearingPicBatchInfo: (state) => state.learingPicBatchInfo,
    getLearingPicBatchSearchData: (state) => state.learingPicBatchSearchData,
    getScreenInfo: (state) => state.screenInfo.data,
    getLearingPicRecord: (state) => state.learingPicRecord,
  },

  actions: {
    setProportionScheduleSearchData(search: SearchFilterData<'state' | 'arrangeTime'>): void {
      this.proportionScheduleSearchData = search
    },
    setPrdTaskDetail({ value }: Value<PqeEnvelope<Recipes>>): void {
      this.prdTaskDetail.data = value
    },
    /** Loads the mix designs of an order. */
    async fetchPrdTaskDetail(payload: ApiActionPayload<{ taskSid: string }>): Promise<Recipes> {
      const reply = await requestRecipes(payload, { slot: 'prdTaskDetail' })
      this.setPrdTaskDetail({ value: reply })
      return recipesIn(reply)
    },
    /** Returns the mix designs of an order without changing the store, even if the user has left the screen. */
    async readPrdTaskDetail(payload: ApiActionPayload<{ taskSid: string }>): Promise<Recipes> {
      return recipesIn(await requestRecipes(payload, SILENT_READ))
    },
    /**
     * Enables or disables a mix design. Here and in `savePrdTaskPrp`, `payload.id` is the order's id. If the request
     * fails, it is needed to check whether the change was saved.
     */
    async updatePrdTaskState(payload: ApiActionPayload<{ sid: string; state: RecipeState }>): Promise<void> {
      const { sid = '', state } = payload.data ?? {}
      const sent = { taskProportionSid: sid, stateName: state && RECIPE_STATE_NAMES[state] }
      await changeRecipe(payload, ApiEndpoints.PQE_MODIFY_PRD_TASK_PRP_STATE_URL, sent)
    },
    async savePrdTaskPrp(payload: ApiActionPayload<RecipeBody>): Promise<void> {
      const { taskProportionSid = '', prpDetail: data } = payload.data ?? {}
      await changeRecipe(payload, ApiEndpoints.PQE_SAVE_PRD_TASK_PRP_URL, { taskProportionSid, data })
    },
    setContentSysCode({ value }: Value<PqeEnvelope<SysCodes>>): void {
      this.contentSysCode.data = value
    },
    /** Loads settings of the service by their codes. */
    async fetchContentSysCode(payload: ApiActionPayload<{ codes: string[] }>): Promise<SysCodes> {
      const url = ApiEndpoints.PQE_GET_CONTENT_SYS_CODE_URL
      const reply = await pqeReply<SysCodes>(payload, { url, prefix: 'lab:', readOnly: true })
      this.setContentSysCode({ value: reply })
      return reply.datas?.data?.data ?? []
    },

    setLearingPicBatchSearchData(search: SearchFilterData<'type' | 'createTime' | 'result'>): void {
      this.learingPicBatchSearchData = search
    },
    setCreateLearingPicBatch({ value }: Value<NewBatch>): void {
      this.createLearingPicBatch = value
    },
    /** Creates an empty batch on the server, despite the prefix `fetch`. */
    async fetchCreateLearingPicBatch(payload: ApiActionPayload = {}): Promise<NewBatch> {
      const value = await requestLearningApi<NewBatch>(payload, { url: BATCHES_URL, method: 'post', data: null })
      this.setCreateLearingPicBatch({ value })
      return value
    },
    setUpdateLearingPicBatch({ value }: Value<unknown>): void {
      this.updatedLearingPicBatch = value
    },
    async updateLearingPicBatch(
      payload: ApiActionPayload<LearingPicBatchBody>,
      options?: Pick<RequestOptions, 'sendsInput'>,
    ): Promise<void> {
      const value = await requestLearningApi(payload, {
        url: `${BATCHES_URL}/${encodePathSegment(payload.id)}`,
        method: 'put',
        ...options,
      })
      this.setUpdateLearingPicBatch({ value })
    },
    setSearchLearingPicBatch({ value }: Value<Batches>): void {
      setRows(this.searchLearingPicBatch, value)
    },
    /** Adds the rows of the next page, and keeps the total of the first one. */
    appendSearchLearingPicBatch({ value }: Value<Batches>): void {
      this.searchLearingPicBatch.data.push(...value.data)
    },
    async fetchSearchLearingPicBatchForRefresh(payload: ApiActionPayload<BatchQuery>): Promise<Batches> {
      const value = await requestLearningApi<Batches>(payload, { url: BATCHES_URL, expects: 'rows' })
      this.setSearchLearingPicBatch({ value })
      return value
    },
    async fetchSearchLearingPicBatchForAppend(payload: ApiActionPayload<BatchQuery>): Promise<Batches> {
      const value = await requestLearningApi<Batches>(payload, { url: BATCHES_URL, expects: 'rows' })
      this.appendSearchLearingPicBatch({ value })
      return value
    },
    setLearingPicBatchInfo({ value }: Value<LearingPicBatchInfo>): void {
      this.learingPicBatchInfo = value
    },
    async fetchLearingPicBatchInfo(payload: ApiActionPayload): Promise<LearingPicBatchInfo> {
      const value = await requestLearningApi<LearingPicBatchInfo>(payload, {
        url: `${BATCHES_URL}/${encodePathSegment(payload.id)}`,
        expects: 'rows',
        slot: 'learingPicBatchInfo',
      })
      this.setLearingPicBatchInfo({ value })
      return value
    },

    setGravelSizeInfoChart({ value }: Value<GravelSizeInfo>): void {
      this.gravelSizeInfoChart = value
    },
    /** Recognizes the stones in a picture and adds the picture to its batch. */
    async learingPicGravelSizeChart(payload: ApiActionPayload<FormData>): Promise<GravelSizeInfo> {
      const value = await requestLearningApi<GravelSizeInfo>(payload, {
        url: `${ApiEndpoints.LEARING_PIC}/chart`,
        ...PICTURE_UPLOAD,
      })
      this.setGravelSizeInfoChart({ value })
      return value
    },
    setLearingPicRecord({ value }: Value<GravelSizeInfo>): void {
      this.learingPicRecord = value
    },
    /** Removes a recognized picture from its batch. */
    async deleteLearingPicRecord(payload: ApiActionPayload<{ batchId: string }>): Promise<GravelSizeInfo> {
      const url = `${ApiEndpoints.LEARING_PIC}/record/${encodePathSegment(payload.id)}`
      const value = await requestRaw<GravelSizeInfo>(payload, {
        url,
        method: 'delete',
        sendsInput: false,
        prefix: 'lab:',
        data: null,
        // Check whether the batch still has the picture. If pictures have no ids, only a "not found" error proves
        // that the picture was deleted.
        findOutcome: async ({ isNotFound }) => {
          const url = `${BATCHES_URL}/${encodePathSegment(payload.data?.batchId)}`
          const options = { url, expects: 'rows', timeout: 10_000, ...SILENT_READ } as const
          const batch = await requestLearningApi<LearingPicBatchInfo>({}, options).catch(() => undefined)
          const pictures = batch?.data
          const mayStillExist = ({ id }: LearingPicRecord) => (id ? id === payload.id : !isNotFound)
          if (!pictures || pictures.some(mayStillExist)) return undefined
          return {
            response: { id: '', picture: '', data: { ...batch.screenData, screenResultAll: sievesOf(pictures) } },
          }
        },
      })
      this.setLearingPicRecord({ value })
      return value
    },
    setScreenInfo({ value }: Value<{ data: ScreenInfo[] }>): void {
      this.screenInfo.data = value
    },
    async fetchScreenInfo(payload: ApiActionPayload = {}): Promise<ScreenInfo[]> {
      const value = await requestLearningApi<{ data: ScreenInfo[] }>(payload, {
        url: `${ApiEndpoints.LEARING_PIC}/screen`,
        expects: 'rows',
      })
      this.setScreenInfo({ value })
      return value.data
    },

    setClassifyInfo({ value }: Value<ClassifyInfo>): void {
      this.classifyInfo = value
    },
    async learingPicClassify(payload: ApiActionPayload<FormData>): Promise<ClassifyInfo> {
      const value = await requestLearningApi<ClassifyInfo>(payload, {
        url: ApiEndpoints.LEARING_PIC_CLASSIFY,
        ...PICTURE_UPLOAD,
      })
      this.setClassifyInfo({ value })
      return value
    },
    setClassificationInfo({ value }: Value<ClassificationInfo>): void {
      this.classificationInfo = value
    },
    async learingPicClassification(payload: ApiActionPayload<FormData>): Promise<ClassificationInfo> {
      const url = ApiEndpoints.LEARING_PIC_CLASSIFICATION
      const value = await requestLearningApi<ClassificationInfo>(payload, { url, ...PICTURE_UPLOAD })
      this.setClassificationInfo({ value })
      return value
    },

    /** Sends a user's suggestion for improving the app. */
    async userSuggestion(payload: ApiActionPayload<{ suggestion: string }>): Promise<void> {
      const url = ApiEndpoints.USER_SUGGESTION_URL
      const options = { method: 'post', prefix: 'lab:', confirmResend: CONFIRM_RESEND, affectsRecords: false } as const
      await requestRaw(payload, { url, ...options })
    },
  },
})

const BATCHES_URL = `${ApiEndpoints.LEARING_PIC}/batch`
const PICTURE_UPLOAD = { method: 'post' } as const

function requestLearningApi<T>(payload: ApiActionPayload, options: Omit<RequestOptions, 'prefix'>): Promise<T> {
  return requestRaw<T>(payload, { prefix: 'lab:', ...options })
}

/** Calculates how much each sieve retains of the stones in these pictures, finest sieve first, like the service. */
function sievesOf(pictures: readonly LearingPicRecord[]): SieveSum[] {
  const masses = new Map<string, number>()
  for (const { sizeRange, quality = 0 } of pictures.flatMap(({ data }) => data?.stoneGradation ?? [])) {
    masses.set(sizeRange, (masses.get(sizeRange) ?? 0) + quality)
  }
  const total = [...masses.values()].reduce((sum, mass) => sum + mass, 0)
  let retained = total
  return [...masses].map(([sizeRange, gradQuality]) => {
    const rateStr = `${((retained / (total || 1)) * 100).toFixed(2)}%`
    retained -= gradQuality
    return { pore: sizeRange.split('-')[0] ?? '', gradQuality, rateStr }
  })
}

function requestRecipes(payload: ApiActionPayload, options: Partial<PqeOptions>): Promise<PqeEnvelope<Recipes>> {
  const url = ApiEndpoints.PQE_QUERY_PRD_TASK_PRP_DETAIL_URL
  return pqeReply<Recipes>(payload, { url, prefix: 'lab:', scope: 'tenant', readOnly: true, ...options })
}

function recipesIn(reply: PqeEnvelope<Recipes> | never[]): Recipes {
  return ('datas' in reply && reply.datas?.data?.data) || {}
}

/** Changes a mix design. `sent` holds the values that it has once the change has been saved. */
async function changeRecipe(
  payload: ApiActionPayload,
  url: string,
  sent: { taskProportionSid: string; stateName?: string; data?: object[] },
): Promise<void> {
  const findRecipe = (reply: PqeEnvelope<Recipes> | never[]) =>
    Object.values(recipesIn(reply))
      .flatMap((mixingLine) => [mixingLine.ptp_concrete_production, mixingLine.ptp_mortar_production])
      .find((recipe) => recipe?.taskProportionSid === sent.taskProportionSid)
  const before = findRecipe(useLabStore().getPrdTaskDetail)
  const read = async () => findRecipe(await requestRecipes({ data: { taskSid: payload.id } }, SILENT_READ))
  const stateOf = ({ stateName }: PrdTaskProportion) => stateName
  const findOutcome = findTransitionOutcome({
    seen: before?.stateName,
    before,
    to: sent.stateName,
    sent,
    read,
    stateOf,
  })
  const data = { ...payload.data, userId: useLoginStore().getUserInfo?.userID }
  await pqeRequest({ ...payload, data }, { url, prefix: 'lab:', scope: 'tenant', findOutcome })
}
