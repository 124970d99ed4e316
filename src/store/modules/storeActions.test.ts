import { describe, expect } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { testStoreActions, type StoreActionCase } from '@/testing/storeActions'
import { useShell } from '@/testing/shell'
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
useShell()

const settingsQuery = { filter: { code: ['order', 'app'], key: ['default-slump', 'app-set-vehicle-state'] } }

const actions: StoreActionCase[] = [
  {
    name: 'settings of the tenant',
    act: () => useParamStore().fetchConfig({ data: settingsQuery }),
    expectedRequest: ['GET user/api/v1/config/configs-by-tenant', settingsQuery],
    gives: [
      () => Object.fromEntries(useParamStore().getConfig.map(({ key, value }) => [key, value])),
      { 'default-slump': 160, 'app-set-vehicle-state': true },
    ],
  },
  {
    name: 'the reasons for cancelling an order',
    act: () => useParamStore().fetchConfigOrderCancelReasons(),
    expectedRequest: [
      'GET user/api/v1/config/configs-by-tenant',
      { filter: { code: ['default'], key: ['order-cancel-reasons'] } },
    ],
    gives: [() => useParamStore().getConfigOrderCancelReasons?.map(({ label }) => label), ['施工方', '搅拌站', '其他']],
  },
  {
    name: 'pouring methods',
    act: () => useCodereferStore().fetchCodeReferPourWay(),
    expectedRequest: ['GET ibase/api/v1/code-refer', { type: ['prd_task@pour_way'] }],
    gives: [
      () => useCodereferStore().getCodeReferPourWay.map(({ content }) => content),
      ['泵送', '自卸', '塔吊', '其他'],
    ],
  },
  {
    name: 'stone sizes',
    act: () => useCodereferStore().fetchCodeReferStoneSize(),
    expectedRequest: ['GET ibase/api/v1/code-refer', { type: ['sys_strength@maximum_size'] }],
    gives: [() => useCodereferStore().getCodeReferStoneSize.map(({ content }) => content), ['5-16', '5-25', '5-31.5']],
  },
  {
    name: 'all features, despite a limit',
    act: () => useFeatureStore().fetchFeatures({ data: { limit: 1 } }),
    expectedRequest: ['GET base/api/v1/features', { limit: '-1', filter: { state: ['schs_enabled'] } }],
    gives: [() => useFeatureStore().getFeatures.length, 9],
  },
  {
    name: 'enabled grades',
    act: () => useGradeStore().fetchGrades(),
    expectedRequest: ['GET base/api/v1/grades/list', { limit: '-1', filter: { state: ['sss_enabled'] } }],
    gives: [() => useGradeStore().getGrades.at(-1)?.strengthNo, 'C50'],
  },
  {
    name: 'mixing lines',
    act: () => useRmcplantsStore().fetchRmcplants(),
    expectedRequest: ['GET base/api/v1/rmcplants', { sort: 'index' }],
    gives: [() => useRmcplantsStore().getAllRmcplants.map(({ code }) => code), ['1', '2', '3']],
  },
  {
    name: 'the current tenant',
    act: () => useRmcmanufacturerStore().fetchRmcmanufacturer(),
    expectedRequest: ['GET user/api/v1/tenant-info-by-token'],
    gives: [() => useRmcmanufacturerStore().getRmcmanufacturer?.geoFence?.center?.length, 2],
  },
  {
    name: 'users by ID',
    act: () => useUserStore().fetchUserInfoByOIDs({ data: { id: ['user0005', 'user0007'] } }),
    expectedRequest: ['GET user/api/v1/user/kro-user-list', { id: ['user0005', 'user0007'] }],
    gives: [() => useUserStore().getUserInfoList?.map(({ name }) => name), ['陈丽娟', '李大勇']],
  },
  {
    name: 'a token for the file service',
    act: () => useFileStore().fetchFsToken(),
    expectedRequest: ['POST user/api/v1/auth/fstoken'],
    gives: [() => useFileStore().getFstoken, expect.stringMatching(/^\w{32}$/)],
  },
  {
    name: 'the latest Android release',
    act: () => useUpdateStore().checkAndroidAppVersion(),
    expectedRequest: ['GET user/api/v1/releases/android/latest'],
    gives: [() => useUpdateStore().getAppServerVersion, '0.1.17'],
  },
  {
    name: 'the latest iOS release',
    act: () => useUpdateStore().checkIOSAppVersion(),
    expectedRequest: ['GET user/api/v1/releases/ios/latest'],
    gives: [() => useUpdateStore().getAppServerVersion, '0.1.17'],
  },
  {
    name: 'the number of unread messages',
    act: () =>
      useMessageStore().fetchMsgForBadge({ id: 'user0007', data: { limit: 1, filter: { state: ['ptms_new'] } } }),
    expectedRequest: [
      'GET ibase/api/v1/prd-task-msg/user-message/user0007',
      { limit: '1', filter: { state: ['ptms_new'] }, rolegroup: 'driver' },
    ],
    gives: [() => useMessageStore().getMessageUnreadNum, 2],
    refused: ['access denied', undefined],
  },
  {
    name: 'plants of a province',
    act: () => useRegisterStore().fetchTenants({ data: { filter: { province: '浙江省' } } }),
    expectedRequest: ['GET user/api/v1/auth/tenants', { limit: '-1', filter: { province: '浙江省', tenantType: 1 } }],
    gives: [() => new Set(useRegisterStore().getTenants.map(({ province }) => province)), new Set(['浙江省'])],
  },
  {
    name: 'the jobs at a plant',
    act: () => useRegisterStore().fetchUserRole({ data: { tid: 'plant0001', type: 'sajt_rmcmanufacturers' } }),
    expectedRequest: ['GET user/api/v1/auth/register', { tid: 'plant0001', type: 'sajt_rmcmanufacturers' }],
    gives: [() => useRegisterStore().getUserRole.map(({ name }) => name), ['调度员', '搅拌车司机', '泵工', '试验员']],
    refused: ['not found', undefined],
  },
  {
    name: 'roles that a driver may chat with',
    act: () => useChatStore().fetchConfigDtl({ data: { code: 'INSTANT_MESSAGING', key: ['司机端'] } }),
    expectedRequest: ['GET user/api/v1/config/config-dtl', { code: 'INSTANT_MESSAGING', key: ['司机端'] }],
    gives: [() => useChatStore().getConfigDtl.some((role) => role.config_item_value === '调度端'), true],
    refused: ['not found', undefined],
  },
  {
    name: 'roles',
    act: () => useChatStore().fetchRoleOID(),
    expectedRequest: ['GET user/api/v1/roles'],
    gives: [() => useChatStore().getRoleOID, expect.arrayContaining([{ name: '司机端' }])],
    refused: ['not found', undefined],
  },
]

describe('fetches', () => testStoreActions(server, 'driver', actions))
