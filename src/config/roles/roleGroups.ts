import { EditionFlags, type EditionValues } from '../editions'
import { Settings } from '../settings'
import { MessageBoxCategories, type MessageBoxCategory } from '../vocabulary/messageBox'
import { ReportTypes, type ReportType } from '../vocabulary/reportTypes'
import { keyed, mapRows } from '../vocabulary/tables'
import { BottomNavButtons as nav, RwbNavButtons as rwbNav, type BottomNavButton } from './bottomNavButtons'
import { HomeTiles as tiles, RwbTiles as rwbTiles, type HomeTile } from './homeTiles'
import { MyInfoButtons, type MyInfoButton } from './myInfoButtons'

/** The contents of a role group, before they are filtered by the user's rights. */
interface GroupRow {
  readonly title: string
  readonly icon: string
  /** The right that gives access to the group. Empty for the group that all users of the zel editions have. */
  readonly loginRight: string
  readonly bottomNavs: readonly BottomNavButton[]
  readonly homepage_contents: readonly HomeTile[]
  readonly message_contents: readonly MessageBoxCategory[]
  readonly subscription_contents: readonly ReportType[]
  readonly buttonMyInfo: readonly MyInfoButton[]
}

export type RoleGroupName = keyof ReturnType<typeof roleGroupsOf>
type RoleGroupEntry = GroupRow & { readonly name: RoleGroupName }

const { systemmsg, report, subscription } = MessageBoxCategories
const { changeTenant, changeRoleGroup, changeProject, carInfo } = MyInfoButtons
const audits = [tiles.purchaseAudit, tiles.warehouseUseReceiptAudit, tiles.warehouseBackReceiptAudit]

const defaults = {
  homepage_contents: [],
  message_contents: [],
  subscription_contents: [],
  buttonMyInfo: [changeTenant, changeRoleGroup],
}

/**
 * Debug mode, which is on unless `VITE_DEBUG_LOG` is "off", adds the subscriptions and the laboratory's photo checks.
 * In the zel editions, these checks then replace all other tiles of the laboratory.
 */
export function roleGroupsOf({ isZel, isZelTest }: Pick<EditionValues, 'isZel' | 'isZelTest'>, debugLog: boolean) {
  const withSubscriptions = debugLog ? [systemmsg, subscription] : [systemmsg]
  const recipes = [tiles.lab.proportionSchedule, tiles.lab.openingAppraisal]
  const photoChecks = [tiles.lab.aiTessaro, tiles.lab.aiAgrexList]
  const labTiles =
    debugLog && (isZel || isZelTest) ? photoChecks : [...recipes, ...(debugLog ? photoChecks : []), ...audits]

  return toRoleGroups({
    boss: {
      title: 'BOSS端',
      icon: 'imgs/svg/my/boss.svg',
      loginRight: 'boss_app_login',
      bottomNavs: [nav.homepageboss, nav.myinfo],
      homepage_contents: [
        tiles.boss.salesAnalysis,
        tiles.boss.productAnalysis,
        tiles.boss.qualityAnalysis,
        tiles.boss.purchaseAnalysis,
        tiles.boss.riskAnalysis,
        tiles.boss.profitAnalysis,
        tiles.boss.marketAnalysis,
        tiles.boss.humanResourcesAnalysis,
        tiles.boss.productAnalysisGroup,
        tiles.boss.qualityAnalysisGroup,
        tiles.boss.profitAnalysisGroup,
        tiles.boss.salesAnalysisGroup,
      ],
      message_contents: withSubscriptions,
    },
    senior: {
      title: '高管端',
      icon: 'imgs/svg/my/senior.svg',
      loginRight: 'senior_manager-login',
      bottomNavs: [nav.homepage, nav.kindsofstatis, nav.message, nav.myinfo],
      homepage_contents: [
        tiles.businessPlan,
        tiles.realTimesSheduling,
        ...audits,
        tiles.vehicleState,
        tiles.vehiclePosition,
        tiles.waybillStatisBaseProject,
        tiles.vehicleStatisBaseVehicle,
        tiles.returnAmountStatis,
        tiles.stockStatis,
        tiles.mixerWaitStatisBaseProject,
        tiles.interruptedFeedStatisBaseProject,
      ],
      message_contents: withSubscriptions,
      subscription_contents: [
        ReportTypes.report_apply_pumptask_cancel,
        ReportTypes.report_apply_pumptask_pause,
        ReportTypes.report_apply_pumptask_resume,
        ReportTypes.report_apply_pumptask_common,
        ReportTypes.report_apply_pipetask_cancel,
        ReportTypes.report_apply_pipetask_pause,
        ReportTypes.report_apply_pipetask_resume,
        ReportTypes.report_apply_pipetask_common,
      ],
    },
    scheduler: {
      title: '调度端',
      icon: 'imgs/svg/my/scheduler.svg',
      loginRight: 'dispatcher-login',
      bottomNavs: [nav.homepage, nav.pumpschedule, nav.message, nav.myinfo],
      homepage_contents: [
        tiles.businessPlan,
        tiles.realTimesSheduling,
        tiles.productionPlan,
        ...audits,
        tiles.vehicleState,
        tiles.vehiclePosition,
        tiles.waybillStatisBaseProject,
        tiles.vehicleStatisBaseVehicle,
        tiles.returnAmountStatis,
        tiles.taskPlanForProject,
      ],
      message_contents: withSubscriptions,
      subscription_contents: [ReportTypes.report_apply_cancel, ReportTypes.confirm_order_change],
    },
    customer: {
      title: '施工端',
      icon: 'imgs/svg/my/customer.svg',
      loginRight: 'construction-login',
      bottomNavs: [nav.homepagecustomer, nav.orderlist, nav.waybilllistcustomer, nav.message, nav.myinfo],
      message_contents: [systemmsg, report],
      buttonMyInfo: [changeTenant, changeRoleGroup, changeProject],
    },
    sale: {
      title: '业务端',
      icon: 'imgs/svg/my/sale.svg',
      loginRight: 'salesman-login',
      bottomNavs: [nav.orderlist, nav.message, nav.myinfo],
      message_contents: [systemmsg],
    },
    fleet: {
      title: '车队端',
      icon: 'imgs/svg/my/fleet.svg',
      loginRight: 'fleet-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: [tiles.vehicleState, tiles.vehiclePosition, tiles.vehicleStatisBaseVehicle, ...audits],
      message_contents: withSubscriptions,
      subscription_contents: [
        ReportTypes.report_mixing_car_breakdown,
        ReportTypes.report_mixing_car_maintenance_completed,
        ReportTypes.report_apply_driver_common,
      ],
    },
    driver: {
      title: '司机端',
      icon: 'imgs/svg/my/driver.svg',
      loginRight: 'driver-login',
      bottomNavs: [nav.homepagedriver, nav.waybilllist, nav.driverauxiliarylist, nav.message, nav.myinfo],
      message_contents: [systemmsg, report],
      buttonMyInfo: [changeTenant, changeRoleGroup, carInfo],
    },
    pump: {
      title: '泵送端',
      icon: 'imgs/svg/my/pump.svg',
      loginRight: 'pump-login',
      bottomNavs: [nav.homepagepump, nav.pumpschedule, nav.message, nav.myinfo],
      homepage_contents: [tiles.pump.pumpOrderList, tiles.pump.pumpWaybillList, tiles.pump.pumpTaskList, ...audits],
      message_contents: [systemmsg, report],
    },
    pipe: {
      title: '接管端',
      icon: 'imgs/svg/my/pipe.svg',
      loginRight: 'pipe-login',
      bottomNavs: [nav.homepagepipe, nav.pipetasklist, nav.message, nav.myinfo],
      homepage_contents: [tiles.pipe.pipeOrderList, tiles.pipe.pipeSchedule, ...audits],
      message_contents: [systemmsg, report],
    },
    material: {
      title: '材料端',
      icon: 'imgs/svg/my/material.svg',
      loginRight: 'material-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: [tiles.businessPlan, ...audits, tiles.stockStatis, tiles.material.materialReceiptList],
      message_contents: [systemmsg],
    },
    materialDriver: {
      title: '材料司机端',
      icon: 'imgs/svg/my/materialDriver.svg',
      loginRight: 'material-driver-login',
      bottomNavs: [nav.homepagematerialdriver, nav.materialdriverwaybilllist, nav.message, nav.myinfo],
      message_contents: [systemmsg],
    },
    lab: {
      title: '试验端',
      icon: 'imgs/svg/my/lab.svg',
      loginRight: 'laboratory-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: labTiles,
      message_contents: [systemmsg, report],
    },
    dwn: {
      title: '交易端',
      icon: 'imgs/svg/my/dwn.svg',
      loginRight: 'dwn_app_login',
      bottomNavs: [nav.homepagedwn, nav.message, nav.myinfo],
      homepage_contents: [tiles.dwn.dwnSaleOrder],
      message_contents: [systemmsg, report],
    },
    equipment: {
      title: '设备端',
      icon: 'imgs/svg/my/equipment.svg',
      loginRight: 'equipment-login',
      bottomNavs: [nav.homepageequipment, nav.message, nav.myinfo],
      homepage_contents: [
        ...audits,
        tiles.equipment.repairManage,
        tiles.equipment.repairApply,
        tiles.equipment.repairService,
        tiles.equipment.repairCheck,
        tiles.equipment.repairschedule,
        tiles.equipment.myPatrol,
      ],
      message_contents: [systemmsg, report],
    },
    finance: {
      title: '财务端',
      icon: 'imgs/svg/my/finance.svg',
      loginRight: 'finance-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: [tiles.waybillReconciliation, ...audits],
      message_contents: [systemmsg, report],
    },
    purchase: {
      title: '采购端',
      icon: 'imgs/svg/my/purchase.svg',
      loginRight: 'purchase-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: audits,
      message_contents: [systemmsg, report],
    },
    zel: {
      title: 'Velqor',
      icon: 'imgs/svg/my/zel.svg',
      loginRight: 'zel-login',
      bottomNavs: [nav.homepage, nav.message, nav.myinfo],
      homepage_contents: [tiles.lab.aiTessaro, tiles.lab.aiAgrexList],
      message_contents: [systemmsg, report],
    },
    zelTest: {
      title: 'Tessaro',
      icon: 'imgs/svg/my/zel.svg',
      loginRight: '',
      bottomNavs: [nav.homepagezel, nav.aiagrexlist, nav.myinfo],
    },
    rwbConcrete: {
      title: '商砼端',
      icon: 'imgs/svg/my/boss.svg',
      loginRight: 'rwb-concrete-login',
      bottomNavs: [rwbNav.rwbhomepage, rwbNav.rwbmyinfo],
      homepage_contents: [rwbTiles.test1, rwbTiles.test2],
    },
    rwbSite: {
      title: '工地端',
      icon: 'imgs/svg/my/customer.svg',
      loginRight: 'rwb-site-login',
      bottomNavs: [rwbNav.rwbhomepage, rwbNav.rwbmyinfo],
    },
    rwbTransport: {
      title: '运输端',
      icon: 'imgs/svg/my/fleet.svg',
      loginRight: 'rwb-transport-login',
      bottomNavs: [rwbNav.rwbhomepage, rwbNav.rwbmyinfo],
    },
    rwbDians: {
      title: '砂石端',
      icon: 'imgs/svg/my/material.svg',
      loginRight: 'rwb-dians-login',
      bottomNavs: [rwbNav.rwbhomepage, rwbNav.rwbmyinfo],
    },
  })
}

export const RoleGroups: Readonly<Record<RoleGroupName, RoleGroupEntry>> = roleGroupsOf(EditionFlags, Settings.debugLog)

type DefaultedField = keyof typeof defaults

function toRoleGroups<K extends string>(
  rows: Record<K, Omit<GroupRow, DefaultedField> & Partial<Pick<GroupRow, DefaultedField>>>,
) {
  return keyed(
    'name',
    mapRows(rows, (row): GroupRow => ({ ...defaults, ...row })),
  )
}
