import { ReportTypes, type ReportGroup } from '@/config/vocabulary/reportTypes'
import type { TaskMessage } from '../types'
import type { World } from '../world'
import { demoUser } from './projects'
import { HOME_PLANT } from './tenants'

const texts = [
  ['msg_common', '天气提醒', '今日午后有阵雨, 请注意行车安全。'],
  ['msg_common', '系统通知', '本周日凌晨系统维护, 届时请提前保存数据。'],
  ['msg_common', '安全学习', '请在月底前完成本月安全学习。'],
] as const

/** Everybody of the plant has the same notices, the oldest of them read. */
export function seedMessages(world: World): void {
  for (const user of world.users.rows.filter(({ tids }) => tids.includes(HOME_PLANT))) {
    texts.forEach(([type, title, body], index) =>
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
        createTime: world.clock.day(-index, 7, 30),
        attachments: [],
      }),
    )
  }
}

/** The dispatcher has had a report of each type in the last hours; the newest wait for an answer. */
export function seedReports(world: World): void {
  const dispatcher = demoUser(world, 'scheduler')
  const senders = world.users.rows.filter(({ id }) => world.cars.rows.some(({ driverID }) => driverID === id))
  const [order, waybill, bill, pumpTask, pipeTask] = [
    world.orders.rows.find(({ state }) => state === 'pts_opening'),
    world.waybills.rows.find(({ state }) => state === 'ptds_delivering'),
    world.auxiliaryBills.rows.at(-1),
    world.pumpTasks.rows.at(-1),
    world.pipeTasks.rows.at(-1),
  ]
  const car = world.cars.find(waybill?.carID)
  const subjects: Record<ReportGroup, Partial<TaskMessage>> = {
    order: { taskID: order?.taskID, taskNo: order?.taskNo },
    waybill: { subtaskType: 'ptmst_detail', subtaskID: waybill?.taskDetailID, subtaskNo: waybill?.taskDetailNo },
    driver: { subtaskType: 'ptmst_car', carID: car?.carID, carNo: car?.code, carPlateNumber: car?.plateNumber },
    driverauxiliarybill: {
      subtaskType: 'ptmst_auxiliary',
      subtaskID: bill?.auxiliaryID,
      subtaskNo: bill?.auxiliaryNo,
    },
    pumptask: { subtaskType: 'ptmst_pump', subtaskID: pumpTask?.pumpTaskID, subtaskNo: pumpTask?.pumpTaskNo },
    pipetask: { subtaskType: 'ptmst_pipe', subtaskID: pipeTask?.pipeTaskID, subtaskNo: pipeTask?.pipeTaskNo },
  }
  const types = Object.values(ReportTypes)
  types.forEach(({ id, type, title }, at) => {
    const sender = senders[at % senders.length]
    const about = subjects[id]
    const parent = id === 'waybill' ? world.orders.find(waybill?.taskID) : order
    world.messages.add({
      ...{ taskID: parent?.taskID, taskNo: parent?.taskNo, projectName: parent?.projectName, ...about },
      taskMsgID: world.messages.newID(),
      tid: HOME_PLANT,
      category: 'ptmcr_message',
      type,
      title,
      body: `${title}：请尽快处理。`,
      params: '{}',
      state: at < types.length - 6 ? 'ptms_processed' : 'ptms_new',
      senderID: sender?.id ?? '',
      senderName: sender?.name ?? '',
      receiverID: dispatcher?.id,
      createTime: world.clock.text((at - types.length) * 10 * 60_000),
      attachments: [],
    })
  })
}
