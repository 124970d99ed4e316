import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { hasAccount } from '../actions/hasAccount'
import { CONFIRM_RESEND } from '../requests/createRequests'
import { findOutcomeByLookup } from '../requests/findOutcome'
import { request, requestRaw } from '../requests/request'
import { serializeQuery } from '../requests/query'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { AppJob, TenantListing, JoinApplication, NewAccount, NewMerchantAccount } from '../records/account'

interface NewJoinApplication {
  tid: string
  mobileNo: string | null
  name: string | null
  appJobSid: string
  /** JSON text with details of the applicant's work, such as their company, project or vehicle. */
  detail: string
  remark: string
}

type MobilePayload = ApiActionPayload<{ mobileNo: string }>

/** Registration, and applications to join a plant. Actions whose names end in `New` are for the `zel` editions. */
export const useRegisterStore = defineStore('register', {
  state: () => ({
    /** The jobs that a plant offers. */
    userRole: { data: [] as AppJob[] },
    tenants: { data: [] as TenantListing[] },
    /** True if the phone number that was checked last has an account. */
    isExist: false,
    /** The user's applications to join a plant. */
    registerInfo: { data: [] as JoinApplication[] },
  }),

  getters: {
    getUserRole: (state) => state.userRole.data,
    getTenants: (state) => state.tenants.data,
    getRegisterExist: (state) => state.isExist,
    getRegisterInfo: (state) => state.registerInfo.data,
  },

  actions: {
    setUserRole({ value }: Value<AppJob[]>): void {
      this.userRole.data = value
    },
    setTenants({ value }: Value<TenantListing[]>): void {
      this.tenants.data = value
    },
    setRegisterExist({ value }: Value<boolean>): void {
      this.isExist = value
    },
    setRegisterInfo({ value }: Value<JoinApplication[]>): void {
      this.registerInfo.data = value
    },

    async checkExist(payload: MobilePayload): Promise<boolean> {
      const accountExists = await hasAccount(payload)
      this.setRegisterExist({ value: accountExists })
      return accountExists
    },
    checkExistNew(payload: MobilePayload): Promise<boolean> {
      return this.checkExist(payload)
    },

    async sendRegisterVcode(payload: MobilePayload): Promise<void> {
      await sendCode(payload, false)
    },
    async sendRegisterVcodeNew(payload: MobilePayload): Promise<void> {
      await sendCode(payload, true)
    },

    /** Creates an account. */
    async sendRegisterInfo(payload: ApiActionPayload<NewAccount>): Promise<void> {
      await requestRaw(payload, {
        url: ApiEndpoints.AUTH_NEW_URL,
        method: 'put',
        prefix: 'register:',
        authorized: false,
        tip: false,
        findOutcome: findOutcomeByLookup(() => findAccount(payload)),
      })
    },
    /**
     * Registers a user, although the URL is named after pictures. The service also needs the applicant's data in the URL.
     * The password and the code are sent only in the body.
     */
    async sendRegisterInfoNew(payload: ApiActionPayload<NewMerchantAccount>): Promise<void> {
      const { mobileNo, name, tenantId, tenantRegName } = payload.data ?? {}
      await requestRaw(payload, {
        url: `${ApiEndpoints.AUTH_SUGGESTION_PIC_URL}?${serializeQuery({ mobileNo, name, tenantId, tenantRegName })}`,
        method: 'post',
        prefix: 'register:',
        authorized: false,
        // Users who already have an account send no code. For them, `findAccount` can't tell whether this request
        // succeeded.
        findOutcome: payload.data?.vcode ? findOutcomeByLookup(() => findAccount(payload)) : undefined,
      })
    },

    async fetchUserRole(payload: ApiActionPayload<{ tid: string; type: string }>): Promise<void> {
      const reply = await request<AppJob[]>(payload, {
        url: ApiEndpoints.AUTH_REGISTER_URL,
        prefix: 'register:',
        expects: 'rows',
        tip: false,
      })
      this.setUserRole({ value: reply.data })
    },
    /** Sends the signed-in user's application to join a plant. */
    async userRegister(payload: ApiActionPayload<NewJoinApplication>): Promise<void> {
      await requestRaw(payload, {
        url: ApiEndpoints.AUTH_REGISTER_URL,
        method: 'post',
        prefix: 'register:',
        tip: false,
        confirmResend: CONFIRM_RESEND,
      })
    },

    /** Loads all plant companies, or those that match the filter. */
    async fetchTenants(payload: ListPayload): Promise<ApiEnvelope<TenantListing[]>> {
      const filter = { ...payload.data?.filter, tenantType: 1 }
      const reply = await request<TenantListing[]>(payload, {
        url: ApiEndpoints.AUTH_TENANTS_URL,
        prefix: 'register:',
        data: { ...payload.data, limit: -1, filter },
        expects: 'rows',
      })
      this.setTenants({ value: reply.data })
      return reply
    },
    async fetchTenantsNew(payload: ApiActionPayload<{ keyword: string }>): Promise<ApiEnvelope<TenantListing[]>> {
      const reply = await request<TenantListing[]>(payload, {
        url: ApiEndpoints.AUTH_TENANTS_BY_KEYWORD_URL,
        prefix: 'register:',
        slot: 'tenants',
        expects: 'rows',
      })
      this.setTenants({ value: reply.data })
      return reply
    },

    async fetchRegisterInfo(payload: ApiActionPayload & { mobileNo: string }): Promise<void> {
      const url = `${ApiEndpoints.AUTH_USER_REGISTERS_URL}/${encodePathSegment(payload.mobileNo)}`
      const reply = await request<JoinApplication[]>(payload, { url, prefix: 'register:', expects: 'rows' })
      this.setRegisterInfo({ value: reply.data })
    },
    async fetchRegisterInfoNew(payload: ApiActionPayload & { mobileNo: string }): Promise<void> {
      const url = `${ApiEndpoints.USER_STONE_REGISTERS}/${encodePathSegment(payload.mobileNo)}`
      const reply = await request<JoinApplication[]>(payload, { url, prefix: 'register:', data: null, expects: 'rows' })
      this.setRegisterInfo({ value: reply.data })
    },
  },
})

/** Only numbers without an account get a code. If this one has an account now, the registration has succeeded. */
async function findAccount({ data }: ApiActionPayload<{ mobileNo: string }>): Promise<true | undefined> {
  return (data && (await hasAccount({ data: { mobileNo: data.mobileNo } }))) || undefined
}

function sendCode(payload: MobilePayload, tip: boolean): Promise<unknown> {
  return requestRaw(payload, {
    url: ApiEndpoints.AUTH_VCODE_FOR_MOBILENO_URL,
    method: 'post',
    prefix: 'vcode:',
    authorized: false,
    affectsRecords: false,
    sendsInput: false,
    tip,
  })
}
