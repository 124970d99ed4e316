import { defineStore } from 'pinia'
import { SharedConstants } from '@/config/constants'
import { EditionFlags } from '@/config/editions'
import { ApiEndpoints } from '@/config/endpoints'
import { userRoleGroups, type RoleGroup } from '../session/userRoleGroups'
import { LocalStore } from '@/util/localStore'
import { encodePathSegment } from '@/util/values'
import { AppBus } from '../appBus'
import { endSession } from '../session/endSession'
import { withTabLock } from '../session/withTabLock'
import { saveSignIn, getSignIn } from '../session/savedSignIn'
import { trackRenewal } from '../session/trackRenewal'
import { hasAccount } from '../actions/hasAccount'
import { checkSessionError } from '../session/sessionErrors'
import { findOutcomeByLookup, SILENT_READ } from '../requests/findOutcome'
import { bearer, request, requestRaw } from '../requests/request'
import { RequestError } from '../requests/requestError'
import { beginSession, resetRecords } from '../session/session'
import { showTips, showTipInPlace } from '../requests/tips'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { AccountToken, NewPassword, UserInfo } from '../records/account'

function initialState() {
  return {
    loginSuccess: null as AccountToken | null,
    userInfo: null as ApiEnvelope<UserInfo> | null,
    /** When the user's rights were loaded, in milliseconds. Roles and plants that they get later require a new sign-in. */
    userInfoTime: 0,
    phoneNumber: '',
    password: '',
    regcode: '',
    tid: '',
    tname: '',
    roleGroups: [] as RoleGroup[],
    roleGroup: null as RoleGroup | null,
    /** File reference of the signature picture. */
    sign: '',
  }
}

/** The signed-in state: token, user, role groups, tenant. */
export const useLoginStore = defineStore('login', {
  state: initialState,

  getters: {
    getAccountInfo: (state) => state.loginSuccess ?? undefined,
    getAccountId: (state) => state.loginSuccess?.accountOID,
    getAccountToken: (state) => state.loginSuccess?.token,
    getUserToken: (state) => state.loginSuccess?.token,
    getUserTenants: (state) => state.loginSuccess?.tenants ?? undefined,
    getTokenExpire: (state) => state.loginSuccess?.expire,
    getUserInfo: (state) => state.userInfo?.data,
    getUserInfoTime: (state) => state.userInfoTime,
    getUserId: (state) => state.userInfo?.data.id,
    getUserName: (state) => state.userInfo?.data.name,
    getUserRoles: (state) => state.userInfo?.data.roles,
    getUserRoleRights: (state) => state.userInfo?.data.rights ?? undefined,
    getUserRoleGroups: (state) => state.roleGroups,
    getUserRoleGroup: (state) => state.roleGroup ?? undefined,
    /** The first screen of the role group, or the login page without one. */
    getHomeRoute: (state) => state.roleGroup?.bottomNavs[0]?.click.params ?? 'pwdlogin',
    getPhoneNumber: (state) => state.phoneNumber || undefined,
    getPassword: (state) => state.password || undefined,
    getRegcode: (state) => state.regcode || undefined,
    getUserTenantID: (state) => state.tid,
    getUserTenantName: (state) => state.tname,
    getUserSignInfo: (state) => state.sign || undefined,
  },

  actions: {
    setLoginSuccess({ value }: Value<AccountToken>): void {
      this.loginSuccess = value
    },
    setPhoneNumber({ value }: Value<string>): void {
      this.phoneNumber = value
    },
    setPassword({ value }: Value<string>): void {
      this.password = value
    },
    setRegcode({ value }: Value<string>): void {
      this.regcode = value
    },

    /** Stores the user and the role groups that their rights allow. Selects the group that they used last. */
    setUserInfo({ value }: Value<ApiEnvelope<UserInfo | null>>): void {
      const { data } = value
      this.userInfo = data && { ...value, data }
      this.userInfoTime = Date.now()
      this.roleGroups = data?.rights ? userRoleGroups(data.rights) : []
      const savedGroup = LocalStore.get('roleGroup')
      this.roleGroup = this.roleGroups.find(({ name }) => name === savedGroup) ?? this.roleGroups[0] ?? null
    },
    updateUserInfo({ value }: Value<Partial<UserInfo>>): void {
      if (this.userInfo) Object.assign(this.userInfo.data, value)
      // Update the number in the account too, because deleting the account needs it.
      if (this.loginSuccess && value.mobileNo) this.loginSuccess.mobileNo = value.mobileNo
    },
    setUserRoleGroup(name: string): void {
      if (name !== this.roleGroup?.name) resetRecords()
      this.roleGroup = this.roleGroups.find((group) => group.name === name) ?? this.roleGroup
    },

    /** Selects a tenant, or the only one if `value` is empty, and saves the sign-in for the next start. */
    setUserTenantID({ value }: Value<string>): void {
      const tenants = this.loginSuccess?.tenants ?? []
      const tenant =
        tenants.find(({ tid }) => tid === value) ?? (!value && tenants.length === 1 ? tenants[0] : undefined)
      this.tid = tenant?.tid ?? value
      this.tname = tenant?.name ?? this.tname
      if (this.loginSuccess) saveSignIn(this.loginSuccess, this)
    },

    async fetchAuthToken(payload: ApiActionPayload): Promise<void> {
      await this.signIn(payload, ApiEndpoints.AUTH_TOKEN_NEW_URL, false)
    },
    /** Signs a developer in as another user, with the password of the debug account. */
    async fetchDebugModeAuthToken(payload: ApiActionPayload): Promise<void> {
      await this.signIn(payload, ApiEndpoints.AUTH_TEST_TOKEN_NEW_URL, false)
    },
    /** Selects a plant after the sign-in. To switch to another one later, `refreshAuthToken` is used. */
    async changeTenant(payload: ApiActionPayload): Promise<void> {
      await this.signIn(payload, ApiEndpoints.AUTH_TOKEN_NEW_URL, true)
    },
    /** Signs the user in. If that fails, shows the reason and opens the login page. */
    async signIn(payload: ApiActionPayload, url: string, authorized: boolean): Promise<void> {
      beginSession()
      try {
        const account = await requestToken(payload, url, authorized)
        this.setLoginSuccess({ value: account })
        saveSignIn(account, this, !authorized)
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        showTips(payload.vm, error)
        // Without a session in this tab, only open the login page. Another tab may have a session, which must not end.
        if (this.loginSuccess) endSession()
        else AppBus.vm.openRoute('pwdlogin', undefined, { replace: true })
        throw error
      }
    },

    /** Renews the token, or switches to another plant if `tid` is not the current one. */
    async refreshAuthToken(payload: ApiActionPayload<{ tid?: string }>): Promise<void> {
      const tid = payload.data?.tid
      let token = ''
      let account: AccountToken
      try {
        account = await withTabLock(async () => {
          token = getSignIn().token
          const authorization = bearer(token)
          const renewed = await trackRenewal(token, () =>
            requestToken({ ...payload, authorization }, ApiEndpoints.AUTH_TOKEN_NEW_URL, true),
          )
          const tname = renewed.tenants?.find((tenant) => tenant.tid === tid)?.name ?? this.tname
          saveSignIn(renewed, { tid: tid ?? '', tname })
          return renewed
        })
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        const isSwitchingPlant = Boolean(this.userInfo) && tid !== this.tid
        const isPlantDenied = isSwitchingPlant && error.serverMessage === 'tenant access denied'
        const sessionStatus = isPlantDenied ? undefined : await checkSessionError(error, token)
        if (sessionStatus === 'renewed') return this.refreshAuthToken(payload)
        // If the user can't switch to another plant, they stay in the current one.
        if (!sessionStatus && isSwitchingPlant) showTips(payload.vm, error)
        else if (!sessionStatus) openErrorScreen(payload, error)
        throw error
      }
      // The account had no plant, which "TEMP" also means. If it has one now, the user must sign in again to select it.
      if ((!tid || tid === 'TEMP') && account.tenants?.length) {
        endSession()
        throw new Error('the account has a tenant now')
      }
      this.setLoginSuccess({ value: account })
    },

    /** Returns the user that the token belongs to, with their rights. */
    readAuthInfo(payload: ApiActionPayload = {}): Promise<ApiEnvelope<UserInfo | null>> {
      return request(payload, {
        url: `${ApiEndpoints.CURRENT_TOKEN_USER_URL}?platform=${EditionFlags.ACCESSIBLE_PLATFORMS}`,
        prefix: 'login:',
        data: null,
        tip: false,
        forSession: true,
      })
    },
    async fetchAuthInfo(payload: ApiActionPayload = {}): Promise<void> {
      try {
        const reply = await this.readAuthInfo(payload)
        this.setUserInfo({ value: { ...reply, data: reply.data ?? null } })
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        if (error.serverMessage === 'user not found') endSession(error.serverMessage)
        else openErrorScreen(payload, error)
        throw error
      }
    },

    async updateUserPhone(payload: ApiActionPayload): Promise<void> {
      const reply = await requestRaw<Partial<UserInfo> & { data?: Partial<UserInfo> }>(payload, {
        url: `${ApiEndpoints.USERS_URL}/${encodePathSegment(payload.id)}`,
        method: 'put',
        prefix: 'login:',
        keepsSession: true,
      })
      this.updateUserInfo({ value: reply.data ?? reply })
    },
    /** The password screens show the error messages. */
    async updateUserPwd(payload: ApiActionPayload<NewPassword>): Promise<void> {
      const { password, unlockCode } = payload.data ?? {}
      const options = {
        url: `${ApiEndpoints.USERS_URL}/${encodePathSegment(payload.id)}/actions/update-password/new`,
        method: 'put',
        prefix: 'login:',
        tip: false,
        keepsSession: true,
      } as const
      await requestRaw(payload, {
        ...options,
        // Send the new password as the old one too. This succeeds only if the change was saved, and changes nothing.
        findOutcome: findOutcomeByLookup(async () => {
          await requestRaw({ data: { oldPassword: password, password, unlockCode } }, { ...options, ...SILENT_READ })
          return {}
        }),
      })
    },
    async fetchUserSign(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<string>(payload, {
        url: ApiEndpoints.CURRENT_TOKEN_USER_SIGN_URL,
        prefix: 'login:',
      })
      this.setUserSignInfo({ value: reply })
    },
    setUserSignInfo({ value }: Value<ApiEnvelope<string>>): void {
      this.sign = value.data ?? ''
    },
    async updateUserSign(payload: ApiActionPayload<{ sign: string }>): Promise<void> {
      const reply = await request<{ sign: string }>(payload, {
        url: `${ApiEndpoints.USER_USER_SIGN_URL}/${encodePathSegment(payload.id)}`,
        method: 'put',
        prefix: 'login:',
        expects: 'record',
        // Each signature has its own file. If the server has this one, the request has succeeded.
        findOutcome: findOutcomeByLookup(async () => {
          const url = ApiEndpoints.CURRENT_TOKEN_USER_SIGN_URL
          const { data: sign } = await request<string>({}, { url, prefix: 'login:', ...SILENT_READ })
          return sign === payload.data?.sign ? { sign } : undefined
        }),
      })
      this.updateUserSignInfo({ value: reply })
    },
    updateUserSignInfo({ value }: Value<ApiEnvelope<{ sign: string }>>): void {
      this.sign = value.data.sign
    },
    async deleteAccount(payload: ApiActionPayload<{ mobileNo: string; vcode: string }>): Promise<void> {
      await requestRaw(payload, {
        url: ApiEndpoints.AUTH_ACCOUNT_URL,
        method: 'delete',
        prefix: 'login:',
        keepsSession: true,
        // An earlier attempt may have succeeded, in which case the account no longer exists.
        findOutcome: async () => {
          const data = { mobileNo: payload.data?.mobileNo ?? '' }
          const accountExists = await hasAccount({ data }).catch(() => true)
          return accountExists ? undefined : { response: {} }
        },
      })
    },
  },
})

/** Opens the error page, where the user can try again. */
function openErrorScreen({ vm }: ApiActionPayload, error: RequestError): void {
  showTipInPlace(vm, error)
  AppBus.vm.openRoute('networkerror', { err: error }, { replace: true })
}

function requestToken(payload: ApiActionPayload, url: string, authorized: boolean): Promise<AccountToken> {
  return requestRaw<AccountToken>(payload, {
    url,
    method: 'post',
    prefix: 'login:',
    timeout: SharedConstants.timeout,
    expects: 'token',
    tip: false,
    keepsSession: true,
    authorized,
  })
}
