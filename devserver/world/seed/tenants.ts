import type { Tenant } from '../types'
import type { World } from '../world'

const EVERY_EDITION = 'APP_LOGIN_NEW,APPRWB_LOGIN_NEW,BOSSAPP_LOGIN_NEW,APPSTONE_LOGIN_NEW'

/** The plant that most demonstration data belongs to. */
export const HOME_PLANT = 'plant0001'
/** Longitude and latitude of the home plant's yard. */
export const HOME_PLACE: [number, number] = [120.2144, 30.1532]
/** Heads the group that it forms with the home plant. The group has the id of its head. */
export const SECOND_PLANT = 'plant0002'
/** A plant that users can open only in the edition `Boss`. */
export const BOSS_PLANT = 'plant0003'

export function seedTenants(world: World): void {
  const addPlant = (
    name: string,
    shortName: string,
    address: string,
    center: [number, number],
    more: Partial<Tenant> = {},
  ): void => {
    world.tenants.add({
      tid: world.tenants.newID(),
      name,
      tenantName: name,
      shortName,
      province: '浙江省',
      address,
      schedulerTel: `0571-8260${String(world.tenants.rows.length + 1).padStart(4, '0')}`,
      geoFence: { center, radius: 300 },
      tenantType: 1,
      appAccessablePlatform: EVERY_EDITION,
      updateUrl: '',
      ...more,
    })
  }
  addPlant('湘湖混凝土有限公司', '湘湖站', '杭州市萧山区湘湖路1188号', HOME_PLACE, { groupID: SECOND_PLANT })
  addPlant('钱江新材搅拌站', '钱江站', '杭州市滨江区江南大道96号', [120.1935, 30.2086], { groupID: SECOND_PLANT })
  addPlant('BOSS系统', 'BOSS系统', '杭州市上城区富春路18号', [120.2107, 30.2451], {
    tenantType: 2,
    appAccessablePlatform: 'BOSSAPP_LOGIN_NEW',
  })
  addPlant('临浦建材搅拌站', '临浦站', '杭州市萧山区临浦镇东藩路20号', [120.2517, 30.0489])
  addPlant('柯桥城建混凝土有限公司', '柯桥站', '绍兴市柯桥区笛扬路455号', [120.4926, 30.0817])
  addPlant('浦东滨海搅拌站', '滨海站', '上海市浦东新区滨海大道77号', [121.8093, 30.9012], { province: '上海市' })
}
