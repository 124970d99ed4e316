import { EditionFlags, type EditionValues } from '../editions'
import type { RouteName } from '../routeNames'
import { keyed, mapRows } from '../vocabulary/tables'

export interface HomeTile {
  id: string
  title: string
  icon: string
  /** `pageName` selects a variant of the screen. */
  click: { params: RouteName; pageName?: string }
  /** The placeholder "%group-login%" is replaced by the login right of the user's role group. */
  rightName?: string
}

const general = keyed('id', {
  businessPlan: tile('经营计划', 'homepage_businessPlan', 'orderlist', groupRight('order')),
  realTimesSheduling: tile('生产调度', 'homepage_realTimesSheduling', 'realtimescheduling', groupRight('dispatch')),
  productionPlan: tile('生产计划', 'homepage_productionPlan', 'productionplan', 'dispatcher-login.production-plan'),
  vehicleState: tile('车辆状态', 'homepage_vehicleState', 'vehiclestate', groupRight('vehicle-state')),
  vehiclePosition: tile('车辆位置', 'homepage_vehiclePosition', 'vehicleposition', groupRight('vehicle-position')),
  waybillStatisBaseProject: tile(
    '发货统计',
    'homepage_waybillStatis',
    'waybillstatisbaseproject',
    groupRight('deliver'),
  ),
  vehicleStatisBaseVehicle: tile(
    '出车统计',
    'homepage_vehicleStatis',
    'vehiclestatisbasevehicle',
    groupRight('vehicle-trip'),
  ),
  returnAmountStatis: tile(
    '剩退统计',
    'homepage_returnAmountStatis',
    'returnamountstatis',
    groupRight('remain-return'),
  ),
  stockStatis: tile('库存统计', 'homepage_stockStatis', 'stockstatis', groupRight('stock')),
  stockAndConsumeStatis: tile('进耗存统计', 'waybill_invalid', 'stockandconsumestatis'),
  oilLossStatis: tile('油耗统计', 'waybill_invalid', 'oillossstatis'),
  mixerWaitStatisBaseProject: tile(
    '压车统计',
    'homepage_mixerWaitStatis',
    'mixerwaitstatisbaseproject',
    groupRight('accumulate'),
    'mixerWaitStatisbaseproject',
  ),
  interruptedFeedStatisBaseProject: tile(
    '断车统计',
    'homepage_interruptedFeedStatis',
    'interruptedfeedstatisbaseproject',
    groupRight('interrupt'),
    'interruptedFeedStatisbaseproject',
  ),
  eventStatis: tile('事件统计', 'waybill_invalid', 'eventstatis'),
  waybillReconciliation: tile('货单对账', 'homepage_waybillReconciliation', 'waybillscan'),
  broadcasting: tile('消息广播', 'waybill_invalid', 'broadcasting'),
  taskPlanForProject: tile(
    '任务计划',
    'homepage_taskplanforproject',
    'taskplanforproject',
    'dispatcher-login.task-plan',
    'taskplanforproject',
  ),
})

const audits = keyed('id', {
  purchaseAudit: tile(
    '采购审核',
    'homepage_purchaseAuditList',
    'purchaseauditlist',
    groupRight('purchase-audit'),
    'purchaseauditlist',
  ),
  warehouseUseReceiptAudit: tile(
    '领用审核',
    'homepage_warehouseUseReceiptsList',
    'warehouseusereceiptslist',
    groupRight('warehouse-use-receipt-audit'),
    'warehouseusereceiptslist',
  ),
  warehouseBackReceiptAudit: tile(
    '领退审核',
    'homepage_warehouseBackReceiptsList',
    'warehousebackreceiptslist',
    groupRight('warehouse-back-receipt-audit'),
    'warehousebackreceiptslist',
  ),
})

const boss = keyed('id', {
  salesAnalysis: analysis('salesAnalysis', '销售分析', 'salesanalysis', 'BOSS_APP_MENU_SALE'),
  productAnalysis: analysis('productAnalysis', '生产分析', 'productanalysis', 'BOSS_APP_MENU_PROD'),
  qualityAnalysis: analysis('qualityAnalysis', '质量分析', 'qualityanalysis', 'BOSS_APP_MENU_QUALITY'),
  purchaseAnalysis: analysis('purchaseAnalysis', '采购分析', 'purchaseanalysis', 'BOSS_APP_MENU_PURCHASE'),
  riskAnalysis: analysis('riskAnalysis', '风控分析', 'riskanalysis', 'BOSS_APP_MENU_RISK'),
  profitAnalysis: analysis('profitAnalysis', '盈利分析', 'profitanalysis', 'BOSS_APP_MENU_FINANCE_TOTAL'),
  marketAnalysis: analysis('marketAnalysis', '行情分析', 'marketanalysis', 'BOSS_APP_MENU_PRICE_INFO'),
  humanResourcesAnalysis: analysis('humanResourcesAnalysis', '人力资源', 'humanresourcesanalysis', 'BOSS_APP_MENU_HR'),
  // Most rights of the following tiles don't match their titles. Change them only together with the server.
  productAnalysisGroup: analysis('productAnalysisGroup', '生产分析', 'productanalysis', 'BOSS_APP_MENU_SALE_GROUP'),
  qualityAnalysisGroup: analysis('qualityAnalysisGroup', '质量分析', 'qualityanalysis', 'BOSS_APP_MENU_PROD_GROUP'),
  profitAnalysisGroup: analysis('profitAnalysisGroup', '盈利分析', 'profitanalysis', 'BOSS_APP_MENU_QUALITY_GROUP'),
  salesAnalysisGroup: analysis('salesAnalysisGroup', '销售分析', 'salesanalysis', 'BOSS_APP_MENU_SALE_GROUP'),
})

const lab = keyed('id', {
  proportionSchedule: tile(
    '配比安排',
    'homepage_productionPlan',
    'proportionschedule',
    'laboratory-login.proportion-schedule',
  ),
  openingAppraisal: tile(
    '开盘鉴定',
    'homepage_openingAppraisal',
    'openingappraisal',
    'laboratory-login.opening-appraisal',
  ),
  aiTessaro: tile('Tessaro', 'homepage_aiTessaro', 'aitessaro', 'STONE_PIC_CHECK', 'aitessaro'),
  aiAgrexList: tile('识别历史', 'homepage_aiAgrexList', 'aiagrexlist', 'STONE_PIC_BATCH_FIND', 'aiagrexlist'),
})

const dwn = keyed('id', {
  dwnSaleOrder: tile('销售订单', 'homepage_businessPlan', 'saleorder', 'DWN_APP_MENU_SALE_ORDER'),
})

const equipment = keyed('id', {
  repairManage: repairs('repairmanage', '维修管理', 'homepage_repairManage', 'equipment-login.repair-manage'),
  repairApply: repairs('repairapply', '我的送修', 'homepage_repairApply', 'equipment-login.repair-apply'),
  repairService: repairs('repairservice', '我的承修', 'homepage_repairService', 'equipment-login.repair-service'),
  repairCheck: repairs('repaircheck', '我的验收', 'homepage_repairCheck', 'equipment-login.repair-check'),
  repairschedule: repairs(
    'repairschedule',
    '承修派单',
    'homepage_repairServiceManage',
    'equipment-login.repair-service-manage',
  ),
  myPatrol: tile('我的巡检', 'homepage_repairApply', 'patrolmytask'),
  myPatrol1: tile('设备管理', 'homepage_repairManage', 'patrolmanage'),
  myPatrol2: tile('巡检派单', 'homepage_repairServiceManage', 'patrolmanage'),
  myPatrol3: tile('巡检计划', 'homepage_repairService', 'patrolmanage'),
})

const material = keyed('id', {
  materialReceiptList: variant(
    'materialReceiptList',
    '原料小票',
    'homepage_materialReceipt',
    'materialdriverwaybilllist',
    'material-login.material-receipt-list',
  ),
})

const pump = keyed('id', {
  pumpOrderList: tile('泵送订单', 'homepage_businessPlan', 'pumporderlist', 'pump-login.pump-order-list'),
  pumpTaskList: tile('泵送任务', 'homepage_pumpTaskList', 'pumptasklist', 'pump-login.pump-task-list'),
  pumpWaybillList: tile('泵送货单', 'homepage_pumpWaybillList', 'waybilllist', 'pump-login.pump-waybill-list'),
})

const pipe = keyed('id', {
  pipeOrderList: tile('固定泵单', 'homepage_businessPlan', 'pipeorderlist', 'pipe-login.pipe-order-list'),
  pipeSchedule: tile('接管安排', 'homepage_pipeSchedule', 'pipeschedule', 'pipe-login.manage'),
})

export function homeTilesOf({ isDev }: Pick<EditionValues, 'isDev'>) {
  const withoutRightsInDev = <T extends Record<string, HomeTile>>(tiles: T): T =>
    isDev ? (mapRows(tiles, (tile) => ({ ...tile, rightName: undefined })) as T) : tiles
  return {
    ...general,
    ...withoutRightsInDev(audits),
    boss,
    lab,
    dwn,
    equipment,
    material: withoutRightsInDev(material),
    pump: withoutRightsInDev(pump),
    pipe: withoutRightsInDev(pipe),
  }
}

/** The tiles of the home screens, except those of the rwb role groups. Some tiles are in no role group. */
export const HomeTiles: Readonly<ReturnType<typeof homeTilesOf>> = homeTilesOf(EditionFlags)

export const RwbTiles = keyed('id', {
  test1: tile('测试1', 'homepage_pipeSchedule', 'rwborderinfo'),
  test2: tile('测试2', 'homepage_pipeSchedule', 'rwbordercreateguider'),
})

/** Creates a tile. Pass an `id` only if it differs from the tile's key in the table. */
function tile(title: string, icon: string, route: RouteName, rightName?: string, id?: string) {
  return { title, icon: `imgs/svg/icon_${icon}.svg`, click: { params: route }, rightName, ...(id && { id }) }
}

/** Creates a tile for one variant of a screen. */
function variant(pageName: string, ...[title, icon, route, rightName]: Parameters<typeof tile>) {
  return { ...tile(title, icon, route, rightName), click: { params: route, pageName } }
}

function analysis(kind: string, title: string, icon: string, rightName: string) {
  return variant(kind, title, `boss_${icon}`, 'bossanalysistemplate', rightName)
}

function repairs(view: string, title: string, icon: string, rightName: string) {
  return variant(view, title, icon, 'repairmanage', rightName)
}

/** Returns the name of a right that depends on the user's role group. */
function groupRight(right: string) {
  return `%group-login%.${right}`
}
