import type { SiteContact } from '@/store/records/project'
import { demoMobileNo } from '../../accounts'
import { ROAD_FACTOR } from '../logic/projects'
import { getLengthInKm, routeOf } from '../logic/drivingRoutes'
import type { LonLat } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { HOME_PLANT } from './tenants'

type Row = [shortName: string, name: string, customer: number, address: string, site: LonLat, ...waypoints: LonLat[]]

const customers = ['天目建设集团有限公司', '江南路桥工程有限公司', '钱塘住宅建筑公司', '越州市政工程有限公司']

// Without an API key, the customer's map shows a straight line from the plant to the site. The first site has no
// waypoints, so that its trucks drive along this line.
const rows: Row[] = [
  ['明珠广场', '湘湖明珠广场二期工程', 0, '萧山区风情大道2555号', [120.2453, 30.1676]],
  ['东延线', '地铁东延线土建三标', 1, '萧山区新街街道新盛路', [120.3321, 30.1872], [120.2754, 30.1601]],
  ['奥体公寓', '奥体国际公寓项目', 2, '滨江区奥体单元18号地块', [120.2452, 30.2291], [120.2387, 30.1902]],
  ['科创中心', '白马湖科创中心', 0, '滨江区白马湖路66号', [120.1921, 30.1693], [120.2003, 30.1588]],
  ['人民医院', '萧山人民医院新院区', 3, '萧山区市心南路199号', [120.2712, 30.1455], [120.2478, 30.1497]],
  ['北干小学', '北干第三小学迁建工程', 2, '萧山区金城路1038号', [120.2655, 30.1889], [120.2489, 30.1704]],
  ['物流园', '宁围物流园一期', 1, '萧山区宁围街道', [120.3105, 30.2214], [120.2803, 30.1855]],
  ['临浦大桥', '临浦大桥改建工程', 3, '萧山区临浦镇', [120.2489, 30.0533], [120.2295, 30.1107]],
  ['义桥安置房', '义桥安置房四期', 2, '萧山区义桥镇', [120.2008, 30.0837], [120.2096, 30.1215]],
  ['闻堰水厂', '闻堰污水处理厂扩建', 3, '萧山区闻堰街道', [120.1712, 30.1321], [120.1904, 30.1436]],
  ['空港仓库', '空港保税仓库', 1, '萧山区靖江街道', [120.4356, 30.2377], [120.3402, 30.1801]],
  ['南站枢纽', '南站综合枢纽配套', 0, '萧山区新塘街道', [120.2981, 30.1327], [120.2563, 30.1402]],
]

/** Indexes of the sites that the demo customers manage or work at, and that the demo salesman is responsible for. */
const MANAGED_SITES = { customer: [0, 1], driverAndCustomer: [3] }
const WORK_SITES = { customer: [2], driverAndCustomer: [4] }
const SALESMAN_SITES = [0, 1, 2, 3, 4, 5, 6]
const FINISHED_SITES = [11]

export function seedProjects(world: World): void {
  for (const name of customers) world.customers.add({ customerID: world.customers.newID(), tid: HOME_PLANT, name })
  const others = ['潘志远', '顾建华', '邵国庆', '方伟达', '金晓东', '丁立新'].map((name, index) =>
    addPerson(world, name, `1350000${String(index + 1).padStart(4, '0')}`, '施工端', []),
  )
  const otherSalesman = addPerson(world, '高晓峰', '13500009999', '业务端', [])

  rows.forEach(([projectShortName, projectName, customer, address, center, ...waypoints], index) => {
    const { customerID = '', name: customerName = '' } = world.customers.rows[customer] ?? {}
    const getDemoContacts = (sites: typeof MANAGED_SITES): SiteContact[] =>
      (['customer', 'driverAndCustomer'] as const).flatMap((role) =>
        sites[role].includes(index) ? toSiteContacts(demoUser(world, role)) : [],
      )
    const contractID = world.projects.newID()
    const project = world.projects.add({
      contractID,
      tid: HOME_PLANT,
      contractNo: `HT-${String(2100 + index * 7)}`,
      projectName,
      projectShortName,
      name: projectName,
      customerID,
      customerName,
      address,
      state: FINISHED_SITES.includes(index) ? 'scs_finished' : 'scs_progressing',
      ifArrearage: index === 1,
      createTime: world.clock.day(-200 + index * 9, 9),
      constructionManager: [...getDemoContacts(MANAGED_SITES), ...toSiteContacts(others[index % others.length])],
      constructionMember: [...getDemoContacts(WORK_SITES), ...toSiteContacts(others[(index + 1) % others.length])],
      salesman: [{ userID: SALESMAN_SITES.includes(index) ? (demoUser(world, 'sale')?.id ?? '') : otherSalesman.id }],
      totalDistances: [],
      strength: ['C20', 'C30', 'C35', 'C40'].map((strengthNo) => ({ strengthNo })),
      characteristic: [{ name: '抗渗P6' }, { name: '早强' }],
      slumpDeviation: 20,
      pump: ['pump01', 'pump02', 'pump03', 'pump05'].map((pumpID) => ({ pumpID })),
      navRoutes: [
        { return: 0, waypoints },
        { return: 1, waypoints },
      ],
      geoFence: { type: 'circle', center, radius: 200 },
      estimatedNumber: 3000 + index * 850,
      distance: 0,
    })
    project.distance = Number((getLengthInKm(routeOf(world, project, false)) * ROAD_FACTOR).toFixed(1))
    project.totalDistances = [
      { contractTotalDistID: `${contractID}-a`, name: '主线', totalDist: project.distance },
      { contractTotalDistID: `${contractID}-b`, name: '绕行', totalDist: project.distance + 3 },
    ]
  })
}

export function demoUser(world: World, role: Parameters<typeof demoMobileNo>[0]): User | undefined {
  return world.users.rows.find(({ mobileNo }) => mobileNo === demoMobileNo(role))
}

/** Adds a user without a demo account. They belong to the home plant, unless the caller changes their `tids`. */
export function addPerson(world: World, name: string, mobileNo: string, role: string, rights: string[]): User {
  return world.users.add({
    id: world.users.newID(),
    name,
    mobileNo,
    avatar: '',
    sign: '',
    needResetPsw: false,
    tids: [HOME_PLANT],
    roles: [{ name: role }],
    rights,
  })
}

export function toSiteContacts(user: User | undefined): SiteContact[] {
  return user ? [{ name: user.name, mobileNo: user.mobileNo, contactID: user.id }] : []
}
