import { describe, expect } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { useTestStore } from '@/testing/testStore'
import { useChatStore } from './chat'
import { useCodereferStore } from './coderefer'
import { useFeatureStore } from './feature'
import { useFileStore } from './file'
import { useGradeStore } from './grade'
import { useMessageStore } from './message'
import { useParamStore } from './param'
import { useRegisterStore } from './register'
import { useRmcmanufacturerStore } from './rmcmanufacturer'
import { useRmcplantsStore } from './rmcplants'
import { useUpdateStore } from './update'
import { useUserStore } from './user'

const server = useLocalServer()
useTestStore()

const settingsQuery = { filter: { code: ['order', 'app'], key: ['default-slump', 'app-set-vehicle-state'] } }

const actions: StoreActionCase[] = [
  {
    name: 'settings of the tenant',
    run: () => useParamStore().fetchConfig({ data: settingsQuery }),
    expectedRequest: ['GET user/api/v1/config/configs-by-tenant', settingsQuery],
    expectedState: [
      () => Object.fromEntries(useParamStore().getConfig.map(({ key, value }) => [key, value])),
      { 'default-slump': 160, 'app-set-vehicle-state': true },
    ],
  },
  {
    name: 'the reasons for cancelling an order',
    run: () => useParamStore().fetchConfigOrderCancelReasons(),
    expectedRequest: [
      'GET user/api/v1/config/configs-by-tenant',
      { filter: { code: ['default'], key: ['order-cancel-reasons'] } },
    ],
    expectedState: [
      () => useParamStore().getConfigOrderCancelReasons?.map(({ label }) => label),
      ['施工方', '搅拌站', '其他'],
    ],
  },
  {
    name: 'pouring methods',
    run: () => useCodereferStore().fetchCodeReferPourWay(),
    expectedRequest: ['GET ibase/api/v1/code-refer', { type: ['prd_task@pour_way'] }],
    expectedState: [
      () => useCodereferStore().getCodeReferPourWay.map(({ content }) => content),
      ['泵送', '自卸', '塔吊', '其他'],
    ],
  },
  {
    name: 'stone sizes',
    run: () => useCodereferStore().fetchCodeReferStoneSize(),
    expectedRequest: ['GET ibase/api/v1/code-refer', { type: ['sys_strength@maximum_size'] }],
    expectedState: [
      () => useCodereferStore().getCodeReferStoneSize.map(({ content }) => content),
      ['5-16', '5-25', '5-31.5'],
    ],
  },
  {
    name: 'all features, despite a limit',
    run: () => useFeatureStore().fetchFeatures({ data: { limit: 1 } }),
    expectedRequest: ['GET base/api/v1/features', { limit: '-1', filter: { state: ['schs_enabled'] } }],
    expectedState: [() => useFeatureStore().getFeatures.length, 9],
  },
  {
    name: 'enabled grades',
    run: () => useGradeStore().fetchGrades(),
    expectedRequest: ['GET base/api/v1/grades/list', { limit: '-1', filter: { state: ['sss_enabled'] } }],
    expectedState: [() => useGradeStore().getGrades.at(-1)?.strengthNo, 'C50'],
  },
  {
    name: 'mixing lines',
    run: () => useRmcplantsStore().fetchRmcplants(),
    expectedRequest: ['GET base/api/v1/rmcplants', { sort: 'index' }],
    expectedState: [() => useRmcplantsStore().getAllRmcplants.map(({ code }) => code), ['1', '2', '3']],
  },
  {
    name: 'the current tenant',
    run: () => useRmcmanufacturerStore().fetchRmcmanufacturer(),
    expectedRequest: ['GET user/api/v1/tenant-info-by-token'],
    expectedState: [() => useRmcmanufacturerStore().getRmcmanufacturer?.geoFence?.center?.length, 2],
  },
  {
    name: 'users by ID',
    run: () => useUserStore().fetchUserInfoByOIDs({ data: { id: ['user0005', 'user0007'] } }),
    expectedRequest: ['GET user/api/v1/user/kro-user-list', { id: ['user0005', 'user0007'] }],
    expectedState: [() => useUserStore().getUserInfoList?.map(({ name }) => name), ['陈丽娟', '李大勇']],
  },
  {
    name: 'a token for the file service',
    run: () => useFileStore().fetchFsToken(),
    expectedRequest: ['POST user/api/v1/auth/fstoken'],
    expectedState: [() => useFileStore().getFstoken, expect.stringMatching(/^\w{32}$/)],
  },
  {
    name: 'the latest Android release',
    run: () => useUpdateStore().checkAndroidAppVersion(),
    expectedRequest: ['GET user/api/v1/releases/android/latest'],
    expectedState: [() => useUpdateStore().getAppServerVersion, '0.1.17'],
  },
  {
    name: 'the latest iOS release',
    run: () => useUpdateStore().checkIOSAppVersion(),
    expectedRequest: ['GET user/api/v1/releases/ios/latest'],
    expectedState: [() => useUpdateStore().getAppServerVersion, '0.1.17'],
  },
  {
    name: 'the number of unread messages',
    run: () =>
      useMessageStore().fetchMsgForBadge({ id: 'user0007', data: { limit: 1, filter: { state: ['ptms_new'] } } }),
    expectedRequest: [
      'GET ibase/api/v1/prd-task-msg/user-message/user0007',
      { limit: '1', filter: { state: ['ptms_new'] }, rolegroup: 'driver' },
    ],
    expectedState: [() => useMessageStore().getMessageUnreadNum, 2],
    expectedError: ['access denied', undefined],
  },
  {
    name: 'plants of a province',
    run: () => useRegisterStore().fetchTenants({ data: { filter: { province: '浙江省' } } }),
    expectedRequest: ['GET user/api/v1/auth/tenants', { limit: '-1', filter: { province: '浙江省', tenantType: 1 } }],
    expectedState: [() => new Set(useRegisterStore().getTenants.map(({ province }) => province)), new Set(['浙江省'])],
  },
  {
    name: 'the jobs at a plant',
    run: () => useRegisterStore().fetchUserRole({ data: { tid: 'plant0001', type: 'sajt_rmcmanufacturers' } }),
    expectedRequest: ['GET user/api/v1/auth/register', { tid: 'plant0001', type: 'sajt_rmcmanufacturers' }],
    expectedState: [
      () => useRegisterStore().getUserRole.map(({ name }) => name),
      ['调度员', '搅拌车司机', '泵工', '试验员'],
    ],
    expectedError: ['not found', undefined],
  },
  {
    name: 'roles that a driver may chat with',
    run: () => useChatStore().fetchConfigDtl({ data: { code: 'INSTANT_MESSAGING', key: ['司机端'] } }),
    expectedRequest: ['GET user/api/v1/config/config-dtl', { code: 'INSTANT_MESSAGING', key: ['司机端'] }],
    expectedState: [() => useChatStore().getConfigDtl.some((role) => role.config_item_value === '调度端'), true],
    expectedError: ['not found', undefined],
  },
  {
    name: 'roles',
    run: () => useChatStore().fetchRoleOID(),
    expectedRequest: ['GET user/api/v1/roles'],
    expectedState: [() => useChatStore().getRoleOID, expect.arrayContaining([{ name: '司机端' }])],
    expectedError: ['not found', undefined],
  },
]

describe('fetches', () => testStoreActions(server, 'driver', actions))
