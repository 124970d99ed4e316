import { ReportTypes, type ReportTypeCode } from '@/config/vocabulary/reportTypes'
import { processedBy, getSiteUserIDs } from '../logic/notices'
import { report, resolveReport } from '../logic/reports'
import type { Order } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { demoUser } from './projects'
import { HOME_PLANT } from './tenants'

const notices = [
  ['msg_common', '天气提醒', '今日午后有阵雨, 请注意行车安全。'],
  ['msg_common', '系统通知', '本周日凌晨系统维护, 届时请提前保存数据。'],
  ['msg_common', '安全学习', '请在月底前完成本月安全学习。'],
] as const

/**
 * Sends all demo users of the home plant the same notices. The oldest one is already read. Users without a demo account
 * are seeded later, so they get none.
 */
export function seedMessages(world: World): void {
  // The latest notice is from 07:30 today or, if that is still ahead, from yesterday.
  const lastMorning = world.clock.now().getTime() - 7.5 * 3_600_000
  for (const user of world.users.rows.filter(({ tids }) => tids.includes(HOME_PLANT))) {
    notices.forEach(([type, title, body], index) =>
      world.messages.add({
        taskMsgID: world.messages.newID(),
        tid: HOME_PLANT,
        category: 'ptmcr_message',
        type,
        title,
        body,
        params: '{}',
        state: index === 2 ? 'ptms_processed' : 'ptms_new',
        senderID: '',
        senderName: '湘湖站调度室',
        receiverID: user.id,
        createTime: world.clock.runAt(lastMorning, () => world.clock.day(-index, 7, 30)),
        attachments: [],
      }),
    )
  }
}

/** Seeds recent reports. Those older than an hour have been processed. */
export function seedReports(world: World): void {
  const dispatcher = demoUser(world, 'scheduler')
  const [customer, driver, pumpman, pipeman] = (['customer', 'driver', 'pump', 'pipe'] as const).map((role) =>
    demoUser(world, role),
  )
  const findCustomerOrder = (state: Order['state']): Order | undefined =>
    world.orders.rows.find(
      (order) => order.state === state && customer && getSiteUserIDs(world, order).includes(customer.id),
    )
  const trip = world.waybills.rows.find(({ driverID, state }) => driverID === driver?.id && state === 'ptds_delivering')
  const truck = world.cars.rows.find(({ state }) => state === 'scst_maintenance')
  const pumpTask = world.pumpTasks.rows.find(({ state }) => state === 'ppts_executing')
  const pipeTask = world.pipeTasks.rows.find(({ state }) => state === 'ppts_executing')

  const addReport = (
    minutesAgo: number,
    sender: User | undefined,
    type: ReportTypeCode,
    body: string,
    references: object,
  ): void => {
    if (!sender) return
    const now = world.clock.now().getTime()
    const message = world.clock.runAt(now - minutesAgo * 60_000, () =>
      report(world, HOME_PLANT, sender, { ...references, type, title: ReportTypes[type].title, body }),
    )
    if (minutesAgo < 60) return
    const processedAt = now - (minutesAgo - 10) * 60_000
    world.clock.runAt(processedAt, () => resolveReport(world, message, processedBy(world, dispatcher, '')))
  }
  const { carID, code: carNo, plateNumber: carPlateNumber } = truck ?? {}
  addReport(300, world.users.find(truck?.driverID), 'report_mixing_car_breakdown', '车辆启动不了', {
    carID,
    carNo,
    carPlateNumber,
  })
  addReport(180, pipeman, 'report_apply_pipetask_common', '弯头不够, 请求送两个90度弯头。', {
    taskID: pipeTask?.taskID,
    subtaskType: 'ptmst_pipe',
    subtaskID: pipeTask?.pipeTaskID,
    subtaskNo: pipeTask?.pipeTaskNo,
  })
  addReport(90, pumpman, 'report_apply_pumptask_pause', '工地未准备好, 请求暂停供应。', {
    taskID: pumpTask?.taskID,
    subtaskType: 'ptmst_pump',
    subtaskID: pumpTask?.pumpTaskID,
    subtaskNo: pumpTask?.pumpTaskNo,
  })
  addReport(50, customer, 'report_apply_cancel', '天气异常, 请求取消订单。', {
    taskID: findCustomerOrder('pts_progressing')?.taskID,
  })
  addReport(25, driver, 'report_apply_prd_task_detail_common', '工地门口道路施工, 请求改走东门。', {
    taskID: trip?.taskID,
    subtaskType: 'ptmst_detail',
    subtaskID: trip?.taskDetailID,
    subtaskNo: trip?.taskDetailNo,
  })
  addReport(12, customer, 'report_apply_increasespeed', '断料了, 请求提高供应速度。', {
    taskID: findCustomerOrder('pts_opening')?.taskID,
  })
}
