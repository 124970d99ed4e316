import type { EndpointPath } from '../devserver/route'
import type { StoreModule } from '../src/store/facade'
import { RECORD } from './screenActions'
import type { StartingPoint } from './screenPaths'

/** The text of an element to tap, or the values to type by field name. */
type Step = string | Record<string, string>

/** Describes how a user performs an action, and how the app sends it. */
export interface ActionSteps {
  /** Endpoint that receives the request. */
  endpoint: EndpointPath
  /** Screen where the action starts. A role stands for its home screen. */
  from: StartingPoint
  /** Changes to the records beforehand. Each one sets `fields` in the first record that matches `which`. */
  changes?: [kind: string, which: object, fields: object][]
  /** Steps before the request is sent. */
  fill?: Step[]
  /** Taps that send the request. */
  send: string[]
  /** Taps that send it again, if they differ. */
  retry?: string[]
  /** Creates a record. If there was no response, the app asks the user before it sends the request again. */
  confirmsResend?: true
  /** Creates a record that the app can look up. If there was no response, it does so instead of asking the user. */
  findsCreated?: true
  /** Message shown when the service refuses, if it is not the service's own message. */
  refusal?: string
  /** Number of requests, if the action needs several. */
  requestCount?: number
}

/**
 * Store actions that only read data, or that can be repeated without harm, such as `createQrcode`. All others need an
 * entry in `userActions` or in the types below.
 */
type ReadAction =
  | `${'$' | 'append' | 'fetch' | 'read' | 'refresh'}${string}`
  | ('batchFetchProjectsByOIDs' | 'batchFetchCustomersByOIDs' | 'checkAndroidAppVersion' | 'checkIOSAppVersion')
  | ('checkExist' | 'checkExistNew' | 'checkTicket' | 'convertCoordinate' | 'createQrcode' | 'dispatchQrcode')
  | ('downloadFile' | 'generateTaskPDFJobId' | 'generateTaskDetailPDFJobId')
  | ('judgeCarInsideBaseGeoFence' | 'requireFsToken')

type ActionOf<Store> = keyof {
  [K in keyof Store as Store[K] extends (...args: never[]) => Promise<unknown> ? K : never]: K
}
type Action = StoreModule extends infer UseStore
  ? UseStore extends () => infer Store
    ? ActionOf<Store>
    : never
  : never

/**
 * Actions that need more than taps and text. They have their own tests, except for `learingPicClassify` and
 * `learingPicClassification`, which only a test screen for developers uses.
 */
type TestedElsewhere =
  | ('signIn' | 'changeTenant' | 'deleteAccount' | 'updateUserPwd' | 'updateUserPhone' | 'updateUserSign')
  | ('sendRegisterVcode' | 'sendRegisterVcodeNew' | 'sendRegisterInfo' | 'sendRegisterInfoNew' | 'userRegister')
  | ('putFs' | 'putFsReceipt' | 'putFsSign' | 'createMaterialReceipts' | 'updateLearingPicBatch')
  | ('learingPicGravelSizeChart' | 'learingPicClassify' | 'learingPicClassification' | 'deleteLearingPicRecord')
  | ('batchProcessMsg' | 'createTinodeAccount')

/** Actions that no screen uses. */
type Unused = 'createOrder' | 'fleetAuditRepair' | 'saveCommentInfo'

/** Approves all orders of the only sequence in the demo data. */
const approvedSequence: ActionSteps['changes'] = ['0051', '0052', '0053'].map((number) => [
  'orders',
  { taskNo: `240520-${number}` },
  { state: 'pts_arranging' },
])

const searchByPart = { '订单编号/工程名称/施工部位': '4#楼底板' }

/** Describes how users perform each action. The type check requires an entry for every new store action. */
export const userActions: Record<
  Exclude<Action, ReadAction | TestedElsewhere | Unused>,
  ActionSteps | ActionSteps[]
> = {
  approveOrder: { endpoint: 'PRD_TASK_ACTION_URL/approve', from: 'orderinfo', send: ['审核通过'] },
  unapproveOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/unapprove',
    from: 'orderlist',
    fill: ['待计划'],
    send: ['撤销审核', '是'],
  },
  modifyOrder: {
    endpoint: 'PRD_TASK_URL',
    from: 'ordercreateguider',
    fill: ['下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改'],
  },
  modifyApprvedOrderForSale: {
    endpoint: 'SALE_MODIFY_PRD_TASK_URL',
    from: 'orderlist',
    fill: ['待计划', '修改审核', '下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改'],
  },
  modifyOrderForCustomer: {
    endpoint: 'CUSTOMER_MODIFY_PRD_TASK_URL',
    from: 'customer',
    fill: ['订单', '待计划', '修改', '下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改', '是'],
  },
  createOrderSequences: {
    endpoint: 'PRD_TASK_SEQUENCE_URL',
    from: 'orderinfo',
    fill: ['菜单', '拷贝下单', '下一步', '下一步'],
    send: ['确认下单'],
    findsCreated: true,
  },
  modifyOrderSequences: {
    endpoint: 'PRD_TASK_SEQUENCE_URL',
    from: 'orderlist',
    fill: [searchByPart, '0051', '修改', '下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改'],
  },
  modifyApprovedOrderSequencesForSale: {
    endpoint: 'SALE_PRD_TASK_SEQUENCE_URL',
    from: 'orderlist',
    changes: approvedSequence,
    fill: [searchByPart, '0051', '修改审核', '下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改'],
  },
  modifyOrderSequencesForCustomer: {
    endpoint: 'CUSTOMER_PRD_TASK_SEQUENCE_URL',
    from: 'customer',
    changes: approvedSequence,
    fill: ['订单', '0051', '修改', '下一步', { 施工部位: '3层梁' }, '下一步'],
    send: ['确认修改', '是'],
  },
  approveSequenceOrder: {
    endpoint: 'PRD_TASK_SEQUENCE_ACTIONS_APPROVE_URL',
    from: 'orderlist',
    fill: [searchByPart, '0051', '审核', '下一步', '下一步'],
    send: ['确认审核', '是'],
  },
  customerTerminateOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/customer-cancel',
    from: 'customer',
    fill: ['订单', '待审核', '菜单', '取消订单', { 其他原因: '改期' }],
    send: ['提交'],
  },
  salesmanTerminateOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/salesman-cancel',
    from: 'ordercancelreason',
    fill: [{ 其他原因: '改期' }],
    send: ['提交'],
  },
  alterOrder: {
    endpoint: 'PRD_TASK_CHANGE_URL',
    from: 'alterorder',
    fill: [{ 预约供货方量: '100' }],
    send: ['提交变更申请'],
    confirmsResend: true,
  },
  reserveOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/reserve',
    from: 'scheorderreserve',
    fill: [{ 计划供货速度: '40' }, '开启楼号', '1号线', '确定'],
    send: ['确定'],
  },
  scheduleOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/arrange',
    from: 'scheorderschedule',
    fill: [
      '安排开盘日期',
      '21',
      '确定',
      '安排开盘时间',
      '14:00',
      '开启楼号',
      '1号线',
      '确定',
      { 安排供货方量: '118', 安排供货速度: '40' },
    ],
    send: ['确定'],
  },
  rearrangeOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/rearrange',
    from: 'scheorderreschedule',
    fill: [{ 安排供货方量: '90' }],
    send: ['确定'],
  },
  cancelArrangeOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/unarrange',
    from: 'scheordercancelschedule',
    fill: [{ 取消原因: '停电' }],
    send: ['确定'],
  },
  immediatelyStartOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/open',
    from: 'scheorderstart',
    fill: [{ 初始报方: '30', 供货速度: '40' }],
    // The order is arranged for tomorrow.
    send: ['确定', '是'],
  },
  scheduleTerminateOrder: {
    endpoint: 'PRD_TASK_ACTION_URL/cancel',
    from: 'scheorderterminate',
    fill: ['责任方', '施工方', '取消原因', '施工计划变更', { 取消备注: '改期' }],
    send: ['确定'],
  },
  customerOnDuty: {
    endpoint: 'CUSTOMER_ON_DUTY_URL',
    from: 'customer',
    // Another person is the contact at the site.
    changes: [['orders', { taskNo: '240520-0034' }, { contactMobileNo: '1' }]],
    fill: ['订单', '供应中'],
    send: ['当班', '确认'],
  },
  customerOffDuty: {
    endpoint: 'CUSTOMER_OFF_DUTY_URL',
    from: 'customer',
    fill: ['订单', '供应中'],
    send: ['休班', '确认'],
  },
  createTempContract: {
    endpoint: 'PQE_CONTRACT_CREATE_TEMP_URL',
    from: 'orderchooseprojectsalemanager',
    fill: ['创建临时合同', { 客户名称: '城南建筑', 合同名称: '城南公园', 运距: '7' }],
    send: ['确认'],
    retry: ['创建临时合同', '确认'],
    confirmsResend: true,
  },
  createOrderSchedule: {
    endpoint: 'TASKS_BATCH_PLAN_URL',
    from: 'customer',
    fill: ['菜单', '批量下单', '浇筑方式', '自卸', '强度编号', 'C30', { 施工部位: '3层梁', 预约供货方量: '30' }],
    send: ['确认下单'],
    findsCreated: true,
  },
  deleteOrderSchedule: { endpoint: 'TASKS_BATCH_PLAN_URL', from: 'taskplanforproject', send: ['删除', '确认'] },

  actionsUnloading: {
    endpoint: 'PRD_TASK_DETAIL_ACTION_URL/unloading',
    from: 'driver',
    fill: ['卸料', '手动选择泵车、泵工', '泵车', '泵车4'],
    send: ['确认'],
  },
  actionsSign: {
    endpoint: 'APP_PRD_TASK_DETAIL_ACTION_RETURN_URL',
    from: 'waybillsign',
    send: ['提交', '确认'],
  },
  waybillComplete: {
    endpoint: 'PRD_TASK_DETAIL_ACTION_URL/complete',
    from: 'driver',
    changes: [
      ['configs', { key: 'app-driver-complete-task-detail-interval' }, { value: 60 }],
      ['configs', { key: 'mixer-back-auto-state' }, { value: 'scst_in' }],
    ],
    send: ['就绪', '是'],
  },
  driverOnDuty: {
    endpoint: 'MIXING_TRUCK_URL/driver/on-duty',
    from: 'driver',
    changes: [
      ['cars', { code: '31' }, { state: 'scst_offduty', driverID: '', onDutyDriverOID: '' }],
      ['waybills', { taskDetailNo: '2405200342' }, { state: 'ptds_completed' }],
    ],
    send: ['当班', '是'],
  },
  driverPause: {
    endpoint: 'MIXING_TRUCK_URL/pause',
    from: 'driver',
    changes: [
      ['cars', { code: '31' }, { state: 'scst_in' }],
      ['waybills', { taskDetailNo: '2405200342' }, { state: 'ptds_completed' }],
    ],
    send: ['暂停', '是'],
  },
  driverStandby: {
    endpoint: 'MIXING_TRUCK_URL/stand-by',
    from: 'driver',
    changes: [
      ['cars', { code: '31' }, { state: 'scst_suspended' }],
      ['waybills', { taskDetailNo: '2405200342' }, { state: 'ptds_completed' }],
    ],
    send: ['就绪', '是'],
  },
  driverOffDuty: {
    endpoint: 'MIXING_TRUCK_URL/off-duty',
    from: 'driver',
    changes: [['cars', { code: '31' }, { state: 'scst_in' }]],
    send: ['休班', '是'],
  },
  startAuxiliarybill: {
    endpoint: 'AUXILIARY_TASKS_START_URL',
    from: 'driverauxiliarylist',
    fill: ['新任务'],
    send: ['开始任务'],
  },
  finishAuxiliarybill: {
    endpoint: 'AUXILIARY_TASKS_COMPLETE_URL',
    from: 'driverauxiliarylist',
    fill: ['工作中'],
    send: ['完成任务'],
  },

  pumpmanOnDuty: {
    endpoint: 'PUMP_PUMPMAN_ON_DUTY_URL',
    from: 'pump',
    changes: [['pumpTasks', { pumpTaskNo: 'BS0036' }, { pumpCarOnDutyPumpmanID: '' }]],
    send: ['当班', '是'],
  },
  pumpmanOffDuty: { endpoint: 'PUMP_PUMPMAN_OFF_DUTY_URL', from: 'pump', send: ['休班', '是'] },
  startPumpTask: {
    endpoint: 'PRD_PUMP_TASK_START_URL',
    from: 'pumptasklist',
    fill: ['新任务'],
    send: ['泵送就绪', '是'],
  },
  finishPumpTask: {
    endpoint: 'PRD_PUMP_TASK_COMPLETE_URL',
    from: 'pumptasklist',
    fill: ['工作中'],
    send: ['完成任务', '是'],
  },
  updateOrderPump: { endpoint: 'PRD_TASK_PUMPS_URL', from: 'pumptaskarrangelist', send: ['确认'], requestCount: 2 },
  batchPumpTask: { endpoint: 'PRO_PUMP_TASK_BATCH_APPLY_URL', from: 'pumptaskarrangelist', send: ['确认'] },
  startPipeTask: {
    endpoint: 'PRD_PIPE_TASK_START_URL',
    from: 'pipetasklist',
    changes: [['pipeTasks', { state: 'ppts_new', type: 'pptt_previous' }, { state: 'ppts_done' }]],
    fill: ['新任务'],
    send: ['开始任务'],
  },
  finishPipeTask: {
    endpoint: 'PRD_PIPE_TASK_COMPLETE_URL',
    from: 'pipeconfirm',
    changes: [['pipeTasks', { state: 'ppts_new', type: 'pptt_during' }, { state: 'ppts_done' }]],
    fill: [{ 实际接管高度: '28.5' }],
    send: ['确认'],
  },
  modifyPipeTask: { endpoint: 'PRD_PIPE_TASK_URL', from: 'pipetaskarrangelist', send: ['确认'], requestCount: 2 },

  createRepairTask: {
    endpoint: 'PQE_CREATE_MAINTAIN_URL',
    from: 'repairapply',
    fill: [{ 送修单号: '12', 维修部位: '轴承' }, '送修设备', '搅拌', '故障类型', '正常损耗'],
    send: ['确认'],
    findsCreated: true,
  },
  modifyRepairTask: [
    {
      endpoint: 'PQE_MODIFY_MAINTAIN_URL',
      from: 'repairtaskarrangelist',
      fill: ['承修人', '蒋师傅', '验收人', '蒋师傅'],
      send: ['承修安排'],
      refusal: '派单失败',
    },
    {
      endpoint: 'PQE_MODIFY_MAINTAIN_URL',
      from: 'repairmanage',
      fill: ['待维修', '修改送修单', { 故障描述: '跑偏' }],
      send: ['确认'],
      refusal: '修改送修单失败',
    },
  ],
  deleteRepairTask: {
    endpoint: 'PQE_DELETE_MAINTAIN_URL',
    from: 'repairmanage',
    fill: ['待维修'],
    send: ['删除送修', '确认'],
  },
  startRepair: {
    endpoint: 'PQE_SERVICE_USER_START_URL',
    from: 'equipment',
    changes: [['repairs', { deviceMaintainNo: 'SX2622' }, { state: 'edms_waiting_maintain' }]],
    fill: ['我的承修', '待维修'],
    send: ['承修开始'],
  },
  endRepair: {
    endpoint: 'PQE_SERVICE_USER_END_URL',
    from: 'equipment',
    fill: ['我的承修', '维修中', { 承修故障分析: '更换轴承' }],
    send: ['承修完成'],
  },
  auditRepair: {
    endpoint: 'PQE_AUDIT_USER_URL',
    from: 'equipment',
    fill: ['我的验收', '待验收', { 验收意见: '仍有异响' }],
    send: ['验收不通过'],
  },

  modifyPurchaseDemandState: {
    endpoint: 'PQE_PURCHASE_DEMAND_STATE_MODIFY_URL',
    from: 'purchaseauditlist',
    fill: ['申请中'],
    send: ['审核通过'],
  },
  modifyWarehouseUseReceiptState: {
    endpoint: 'PQE_WARAHOURSE_QUEYR_MATERIAL_USE_STATE_MODIFY_URL',
    from: 'warehouseusereceiptslist',
    fill: ['待审核'],
    send: ['审核通过', '确认'],
  },
  modifyWarehouseBackReceiptState: {
    endpoint: 'PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_STATE_MODIFY_URL',
    from: 'warehousebackreceiptslist',
    fill: ['待审核'],
    send: ['审核通过', '确认'],
  },
  updatePrdTaskState: {
    endpoint: 'PQE_MODIFY_PRD_TASK_PRP_STATE_URL',
    from: 'proportionschedule',
    fill: ['已启用'],
    send: ['停用', '确认'],
  },
  savePrdTaskPrp: {
    endpoint: 'PQE_SAVE_PRD_TASK_PRP_URL',
    from: 'proportionschedule',
    changes: [['recipes', { taskID: 'task0049' }, { state: 'ptps_disabled' }]],
    fill: ['0049', '修改', { Ⅱ级粉煤灰设计用量: '101' }],
    send: ['保存', '确认'],
  },
  createTaskDetail: {
    endpoint: 'PQE_CREATE_TASK_DETAIL_CHECK_URL',
    from: 'customer',
    fill: ['货单', '完成', '菜单', '货单对账'],
    send: ['确认'],
  },
  cancelMaterialReceipt: {
    endpoint: 'PQE_CANCEL_MATERIAL_RECEIPT',
    from: 'materialDriver',
    changes: [['receipts', { state: 'mrs_transportation' }, { state: 'mrs_signing' }]],
    fill: ['货单', RECORD],
    send: ['撤销', '确认'],
  },
  modifyMaterialReceiptState: {
    endpoint: 'PQE_MODIFY_MATERIAL_RECEIPT_STATE',
    from: 'materialDriver',
    changes: [['receipts', { state: 'mrs_transportation' }, { state: 'mrs_back', mixerTareWeight: 15000 }]],
    send: ['完成货单', '确认'],
  },

  processMsg: { endpoint: 'PRD_TASK_MSG_URL_PROCESS', from: 'messagebox', fill: ['系统消息'], send: ['消息确认'] },
  cancelReport: {
    endpoint: 'PRD_TASK_MSG_URL_CANCEL',
    from: 'messagebox',
    fill: ['我的反馈'],
    send: ['撤销反馈', '是'],
  },
  submitOrderConfirmation: {
    endpoint: 'PRD_TASK_ACTION_URL/submitconfirmation',
    from: 'messagebox',
    fill: ['系统消息', '开盘确认'],
    send: ['确认消息'],
  },
  cancelOrderAlter: {
    endpoint: 'PRD_TASK_CANCEL_CHANGE_URL',
    from: 'orderlist',
    fill: ['0043', '菜单', '变更历史'],
    send: ['撤回变更', '是'],
  },
  userSuggestion: {
    endpoint: 'USER_SUGGESTION_URL',
    from: 'zel',
    fill: ['我的', '反馈', { 您对我们的应用有什么建议: '字再大一些' }],
    send: ['确认'],
    confirmsResend: true,
  },
  sendMsg: [
    { endpoint: 'PRD_TASK_MSG_URL', from: 'amountreport', send: ['提交回报申请'], findsCreated: true },
    {
      endpoint: 'PRD_TASK_MSG_URL',
      from: 'orderreport',
      fill: ['取消订单', '天气异常'],
      send: ['发送'],
      findsCreated: true,
    },
    { endpoint: 'PRD_TASK_MSG_URL', from: 'resumeorder', send: ['确定'], findsCreated: true },
    { endpoint: 'PRD_TASK_MSG_URL', from: 'waybillreport', send: ['发送'], findsCreated: true },
    {
      endpoint: 'PRD_TASK_MSG_URL',
      from: 'waybillsurplus',
      fill: [{ 剩退方量: '2' }, '方量多送'],
      send: ['提交'],
      findsCreated: true,
    },
    {
      endpoint: 'PRD_TASK_MSG_URL',
      from: 'driverauxiliaryreport',
      fill: ['取消辅助单'],
      send: ['发送'],
      findsCreated: true,
    },
    { endpoint: 'PRD_TASK_MSG_URL', from: 'pumpreport', fill: ['取消任务单'], send: ['发送'], findsCreated: true },
    { endpoint: 'PRD_TASK_MSG_URL', from: 'pipereport', fill: ['取消任务单'], send: ['发送'], findsCreated: true },
  ],
}

/**
 * Actions that fail if the server sends null for all optional fields, because the form or the taps that lead to it
 * need them.
 */
export const NEED_OPTIONAL_FIELDS: readonly string[] = [
  'modifyOrder',
  'modifyApprvedOrderForSale',
  'modifyOrderForCustomer',
  'createOrderSequences',
  'modifyOrderSequences',
  'modifyApprovedOrderSequencesForSale',
  'modifyOrderSequencesForCustomer',
  'approveSequenceOrder',
  'alterOrder',
  'reserveOrder',
  'rearrangeOrder',
  'immediatelyStartOrder',
  'customerOffDuty',
  'actionsUnloading',
  'driverOnDuty',
  'pumpmanOffDuty',
  'startPumpTask',
  'updateOrderPump',
  'finishPipeTask',
  'createRepairTask',
  'modifyRepairTask',
  'updatePrdTaskState',
  'createTaskDetail',
  'modifyMaterialReceiptState',
  'submitOrderConfirmation',
  'createOrderSchedule',
  'actionsSign',
  'savePrdTaskPrp',
]
