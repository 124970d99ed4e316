import { DEMO_ACCOUNTS, DEMO_PASSWORD, DEMO_UNLOCK_CODE, type DemoRole } from '../../accounts'
import { RIGHTS } from '../rights'
import type { World } from '../world'
import { BOSS_PLANT, HOME_PLANT, SECOND_PLANT } from './tenants'

/** With the name and password of this account, testers can sign in as any user. */
export const TEST_ACCOUNT = 'admin'

const names: Readonly<Record<DemoRole, string>> = {
  boss: '沈国强',
  senior: '陆建明',
  scheduler: '周晓燕',
  customer: '王海涛',
  sale: '陈丽娟',
  fleet: '郑伟民',
  driver: '李大勇',
  pump: '吴永刚',
  pipe: '孙立新',
  material: '何秀英',
  materialDriver: '赵根生',
  lab: '钱文博',
  dwn: '冯志远',
  equipment: '蒋师傅',
  finance: '韩雪梅',
  purchase: '杨志强',
  zel: '朱敏',
  rwbConcrete: '秦浩然',
  rwbSite: '许东升',
  rwbTransport: '吕长江',
  rwbDians: '施金龙',
  severalPlants: '张慧敏',
  noPlant: '曹新来',
  noRights: '严小松',
  driverAndCustomer: '魏双全',
  groupBoss: '姚振华',
}

export function seedPeople(world: World): void {
  world.credentials.set(TEST_ACCOUNT, DEMO_PASSWORD)
  for (const { role, title, mobileNo } of DEMO_ACCOUNTS) {
    const id = world.users.newID()
    world.users.add({
      id,
      name: names[role],
      mobileNo,
      avatar: '',
      sign: '',
      needResetPsw: false,
      tids: plantsOf(role),
      roles: RIGHTS[role].length ? [{ name: title }] : [],
      rights: [...RIGHTS[role]],
    })
    world.credentials.set(id, DEMO_PASSWORD, DEMO_UNLOCK_CODE)
  }
}

function plantsOf(role: DemoRole): string[] {
  if (role === 'noPlant') return []
  if (role === 'groupBoss') return [SECOND_PLANT]
  return role === 'severalPlants' ? [HOME_PLANT, SECOND_PLANT, BOSS_PLANT] : [HOME_PLANT]
}
