import type { World } from '../world'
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
