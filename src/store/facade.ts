import { useAppStore } from './modules/app'
import { useFileStore } from './modules/file'
import { useRmcmanufacturerStore } from './modules/rmcmanufacturer'
import { useFeatureStore } from './modules/feature'
import { useGradeStore } from './modules/grade'
import { useUserStore } from './modules/user'
import { useParamStore } from './modules/param'
import { useUpdateStore } from './modules/update'
import { useRmcplantsStore } from './modules/rmcplants'
import { useCodereferStore } from './modules/coderefer'
import { useChatStore } from './modules/chat'
import { useMessageStore } from './modules/message'
import { useLoginStore } from './modules/login'
import { useRightStore } from './modules/right'
import { useOrderStore } from './modules/order'
import { useProjectStore } from './modules/project'
import { useTaskplanStore } from './modules/taskplan'
import { useCarStore } from './modules/car'
import { useWaybillStore } from './modules/waybill'
import { useLocationStore } from './modules/location'
import { useDriverStore } from './modules/driver'
import { useMaterialdriverStore } from './modules/materialdriver'
import { useReconciliationStore } from './modules/reconciliation'
import { useDriverauxiliaryStore } from './modules/driverauxiliary'
import { useQrcodeStore } from './modules/qrcode'

/**
 * What the root offers of the store, by module and under plain names: getters as functions without
 * arguments, the others with their one payload. No name occurs in two modules.
 */
const offered = {
  app: {
    store: useAppStore,
    getters: [
      'getTitle',
      'getTitleStyle',
      'getBottomNavVisible',
      'getPlatform',
      'getBottomBtnVisible',
      'getToolbarDisabled',
      'getBackDisabled',
      'getBackIcon',
      'getBackSpecialRoute',
      'getBackSpecialParams',
      'getHomePageRoute',
      'getScrollTop',
      'getMenuDisabled',
      'getMenuIcon',
      'getMenuItems',
      'getSingleButtonDisabled',
      'getSingleButton',
      'getTitleInfo',
      'getTitleList',
      'getBottomNavButtons',
      'getMsgInputVisible',
      'getContentHeight',
      'getIsPwd',
      'getIsShowLoading',
      'getShowLoadingLabel',
      'getContentInnerHeight',
      'getContentBottomHeight',
      'getSearchFilterPageType',
      'getTTSToken',
      'getOrderHistoryPageType',
      'getTimer',
      'getLastReportForOrder',
      'getLastReportForWaybill',
      'getLastReportForAuxiliarybill',
      'getLastReportForPumpTask',
      'getLastReportForPumpTaskStandby',
      'getLastReportForPipeTask',
      'getLastReportForPipeTaskStandby',
      'getLastAlterForOrder',
      'getLastReportCubic',
      'getLastReportStageCubic',
      'getLastReportAmount',
      'getLastReportResume',
      'getLastReportReturn',
      'getLastReportForCar',
      'getBottomBtn',
    ],
    methods: [
      'setBackSpecialParams',
      'setBottomBtnLoading',
      'setBottomNavVisible',
      'setPlatform',
      'setTitle',
      'setTitleStyle',
      'setBackIcon',
      'setToolbarDisabled',
      'setBackDisabled',
      'setBottomBtnVisible',
      'setBackSpecialRoute',
      'setHomePageRoute',
      'setMenuDisabled',
      'setMenuIcon',
      'setMenuItems',
      'setSingleButtonDisabled',
      'setSingleButton',
      'setSearchFilterPageType',
      'fetchTTSToken',
      'setOrderHistoryPageType',
      'setTitleVisible',
      'setTitleList',
      'setLastReportForOrderFromDB',
      'setLastReportForWaybillFromDB',
      'setLastReportForAuxiliarybillFromDB',
      'setLastReportForPumpTaskFromDB',
      'setLastReportForPumpTaskStandbyFromDB',
      'setLastReportForPipeTaskFromDB',
      'setLastReportForPipeTaskStandbyFromDB',
      'setLastAlterForOrderFromDB',
      'setLastReportCubicFromDB',
      'setLastReportStageCubicFromDB',
      'setLastReportAmountFromDB',
      'setLastReportResumeFromDB',
      'setLastReportReturnFromDB',
      'setLastReportForCarFromDB',
      'setTimer',
      'setContentHeight',
      'setContentInnerHeight',
      'setScrollTop',
      'setContentBottomHeight',
      'setMsgInputVisible',
      'setBottomBtn',
      'setBottomNavButtons',
      'setBottomActiveBtn',
      'setMessageTips',
      'setSnackBar',
      'setIsPwd',
      'setIsShowLoading',
      'setLastReportForOrder',
      'setLastReportForWaybill',
      'setLastReportForAuxiliarybill',
      'setLastReportForPumpTask',
      'setLastReportForPumpTaskStandby',
      'setLastReportForPipeTask',
      'setLastReportForPipeTaskStandby',
      'setLastAlterForOrder',
      'removeLastAlterForOrder',
      'removeLastReport',
      'setLastReportCubic',
      'setLastReportStageCubic',
      'setLastReportAmount',
      'setLastReportResume',
      'setLastReportReturn',
      'setLastReportForCar',
    ],
  },
  login: {
    store: useLoginStore,
    getters: [
      'getAccountInfo',
      'getAccountId',
      'getAccountToken',
      'getUserTenants',
      'getUserTenantID',
      'getUserTenantName',
      'getUserToken',
      'getTokenExpire',
      'getUserRoleGroups',
      'getUserRoleGroup',
      'getUserRoles',
      'getUserRoleRights',
      'getUserName',
      'getUserId',
      'getPhoneNumber',
      'getPassword',
      'getRegcode',
      'getUserInfo',
    ],
    methods: [
      'refreshAuthToken',
      'fetchAuthInfo',
      'fetchDebugModeAuthToken',
      'fetchAuthToken',
      'changeTenant',
      'setUserRoleGroup',
      'setPhoneNumber',
      'setPassword',
      'setRegcode',
      'setUserTenantID',
    ],
  },
  right: {
    store: useRightStore,
    getters: ['judgeHasRight'],
    methods: ['setNoOrderSubmitCustomerButtonRights', 'clearNoOrderSubmitCustomerButtonRights'],
  },
  file: { store: useFileStore, getters: ['getFstoken'], methods: ['fetchFsToken', 'putFs'] },
  rmcmanufacturer: {
    store: useRmcmanufacturerStore,
    getters: ['getRmcmanufacturer'],
    methods: ['fetchRmcmanufacturer'],
  },
  param: {
    store: useParamStore,
    getters: ['getConfig', 'getParamOrderBookDurationTime'],
    methods: ['fetchConfig', 'fetchBaseParams', 'fetchParamOrderBookDurationTime'],
  },
  update: {
    store: useUpdateStore,
    getters: [
      'getAppDispVersion',
      'getIsUpdateVersion',
      'getAppServerVersion',
      'getAppDownloadUrl',
      'getUpdateProgressPre',
    ],
    methods: [
      'checkAndroidAppVersion',
      'checkIOSAppVersion',
      'setAppDispVersion',
      'setIsUpdateVersion',
      'setUpdateProgressPre',
    ],
  },
  coderefer: {
    store: useCodereferStore,
    getters: ['getCodeRefer', 'getCodeReferPourWay', 'getCodeReferStoneSize'],
    methods: ['fetchCodeRefer', 'fetchCodeReferPourWay', 'fetchCodeReferStoneSize'],
  },
  message: {
    store: useMessageStore,
    getters: ['getMessageUnreadNum', 'getSingleMessage', 'getMsgTotal', 'getMessageSearchData'],
    methods: [
      'fetchMsgForRefresh',
      'fetchMsgForBadge',
      'refreshMessageByOID',
      'batchProcessMsg',
      'sendMsg',
      'setSingleMessage',
      'cancelReport',
      'clearMessages',
      'refreshMsgProcessState',
      'setMessageSearchData',
    ],
  },
  chat: {
    store: useChatStore,
    getters: ['getTinodeAccount', 'getTopicList', 'getOnlineList'],
    methods: ['fetchTinodeAccount', 'createTinodeAccount', 'fetchTopicList2', 'fetchOnlineList'],
  },
  feature: { store: useFeatureStore, getters: ['getFeatures'], methods: ['fetchFeatures'] },
  grade: { store: useGradeStore, getters: ['getGrades'], methods: ['fetchGrades'] },
  rmcplants: { store: useRmcplantsStore, getters: ['getAllRmcplants'], methods: ['fetchRmcplants'] },
  user: { store: useUserStore, getters: ['getUserInfoList'], methods: [] },
  order: {
    store: useOrderStore,
    getters: [
      'getOrderOption',
      'getOrderOID',
      'getOrderInfo',
      'getAllOrder',
      'getOrderSearchData',
      'getOrderOfScheduleSearchData',
      'getOrderOfPlanSearchData',
      'getOrderSequences',
      'getAlterHistory',
      'getBack2OrderList',
    ],
    methods: [
      'setOrderOID',
      'fetchOrderByOID',
      'setOrderByOID',
      'createOrder',
      'modifyOrder',
      'modifyOrderForCustomer',
      'modifyApprvedOrderForSale',
      'approveOrder',
      'approveSequenceOrder',
      'unapproveOrder',
      'customerTerminateOrder',
      'salesmanTerminateOrder',
      'setOrderSearchData',
      'setOrderOfScheduleSearchData',
      'setOrderOfPlanSearchData',
      'alterOrder',
      'createOrderSequences',
      'modifyOrderSequences',
      'modifyOrderSequencesForCustomer',
      'modifyApprovedOrderSequencesForSale',
      'fetchOrderSequences',
      'fetchAlterHistoryForRefresh',
      'fetchAlterHistoryForAppend',
      'cancelOrderAlter',
      'setBack2OrderList',
      'fetchOrdersForRefreshForCustomer',
      'fetchOrdersForAppendForCustomer',
      'submitOrderConfirmation',
      'clearOrders',
      'setOrderOption',
    ],
  },
  project: {
    store: useProjectStore,
    getters: ['getProjectOID', 'getCustomerProjects', 'getProjectInfo', 'getCurProjectInfo'],
    methods: [
      'setProjectOID',
      'fetchProjectByOID',
      'fetchCustomerManagerProject',
      'fetchCustomerWorkerProject',
      'fetchSalesmanProject',
      'setCurProjectInfo',
      'mergeCustomerProjects',
      'clearCustomerProjects',
    ],
  },
  taskplan: { store: useTaskplanStore, getters: [], methods: ['createOrderSchedule'] },
  car: {
    store: useCarStore,
    getters: ['getCarInfo', 'getAllMixerCars', 'getCarState', 'getCarOID'],
    methods: [
      'fetchCarInfo',
      'fetchAllMixerCars',
      'driverPause',
      'driverStandby',
      'driverOnDuty',
      'driverOffDuty',
      'setCarOID',
    ],
  },
  waybill: {
    store: useWaybillStore,
    getters: [
      'getAllWaybill',
      'getWaybillStatis',
      'getWaybillTotal',
      'getWaybillSearchData',
      'getWaybillOID',
      'getWaybillInfo',
    ],
    methods: [
      'fetchWaybills',
      'refreshWaybillByOID',
      'fetchWaybillForRefresh',
      'fetchWaybillForAppend',
      'setWaybillSearchData',
      'fetchWaybillByOrder',
      'fetchWaybillStatis',
      'fetchWaybillsForRefreshForDriver',
      'fetchWaybillsForAppendForDriver',
      'fetchWaybillsForRefreshForCustomer',
      'fetchWaybillsForAppendForCustomer',
      'fetchWaybillsForRefreshForPump',
      'fetchWaybillsForAppendForPump',
      'fetchWaybillInfo',
      'setWaybillOID',
      'setWaybillInfo',
    ],
  },
  location: { store: useLocationStore, getters: [], methods: ['setGPS'] },
  driver: {
    store: useDriverStore,
    getters: [
      'getDriverBoundMixers',
      'getDriverFocuseMixerOID',
      'getDriverFocuseMixerNo',
      'getDriverFocuseMixerBoundFlag',
      'getDriverFocuseMixerIsOnDutyDriver',
      'getDriverDutyMixerWaybill',
      'getMyCarInfo',
      'getMyCarsInfo',
    ],
    methods: [
      'fetchDriverBoundMixers',
      'fetchDriverDutyMixerWaybill',
      'setDriverFocuseMixerOID',
      'setDriverFocuseMixerInfo',
      'setDriverFocuseMixerIsOnDutyDriver',
      'setMyCarInfo',
      'setMyCarsInfo',
    ],
  },
  materialdriver: {
    store: useMaterialdriverStore,
    getters: ['getMaterialReceiptSearchData'],
    methods: ['setMaterialReceiptSearchData'],
  },
  reconciliation: {
    store: useReconciliationStore,
    getters: ['getWaybillReconciliationIDs'],
    methods: ['setWaybillReconciliationIDs'],
  },
  driverauxiliary: {
    store: useDriverauxiliaryStore,
    getters: ['getDriverAuxiliaryOID', 'getAuxiliarybillInfo', 'getAllDriverAuxiliary', 'getDriverAuxiliarySearchData'],
    methods: ['fetchAuxiliarybillByOID', 'setDriverAuxiliarySearchData', 'setDriverAuxiliaryOID'],
  },
  qrcode: { store: useQrcodeStore, getters: ['getQrcodeInfo'], methods: ['createQrcode', 'dispatchQrcode'] },
} as const

type Intersect<U> = (U extends unknown ? (u: U) => void : never) extends (i: infer I) => void ? I : never
type Members<M> = M extends {
  store: (...a: never[]) => infer S
  getters: readonly (infer G)[]
  methods: readonly (infer A)[]
}
  ? { [K in G & keyof S]: () => S[K] } & { [K in A & keyof S]: S[K] }
  : never

export type StoreFacade = Intersect<Members<(typeof offered)[keyof typeof offered]>>

/** Builds the offered members; each store is looked up when a member is called. */
export function createFacade(): StoreFacade {
  const members: Record<string, unknown> = {}
  for (const { store, getters, methods } of Object.values(offered)) {
    const read = (name: string) => (store() as unknown as Record<string, unknown>)[name]
    for (const name of getters) members[name] = () => read(name)
    for (const name of methods) {
      members[name] = (payload: unknown) => (read(name) as (payload: unknown) => unknown)(payload)
    }
  }
  return members as StoreFacade
}
