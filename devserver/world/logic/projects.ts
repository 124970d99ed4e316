import type { Fields } from '../../query'
import { GatewayError, text } from '../../route'
import type { LonLat, Project } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'

/** Creates a contract and its customer from their names and a distance, as salesmen do for temporary contracts. */
export function createTempProject(world: World, tid: string, user: User, body: Fields): Project {
  const [projectName, customerName, distance] = [text(body.projectName), text(body.customerName), Number(body.distance)]
  if (!projectName || !customerName) throw new GatewayError('请填写客户名称和合同名称')
  if (!(distance > 0)) throw new GatewayError('运距需大于零')
  if (world.projects.rows.some((project) => project.tid === tid && project.projectName === projectName)) {
    throw new GatewayError('合同名称已存在')
  }
  const contractID = world.projects.newID()
  const customerID = world.customers.newID()
  world.customers.add({ customerID, tid, name: customerName })
  return world.projects.add({
    contractID,
    tid,
    contractNo: `LS-${contractID.slice(-4)}`,
    projectName,
    projectShortName: projectName,
    name: projectName,
    customerID,
    customerName,
    address: '',
    state: 'scs_progressing',
    ifArrearage: false,
    createTime: world.clock.text(),
    constructionManager: [],
    constructionMember: [],
    salesman: [{ userID: user.id }],
    totalDistances: [{ contractTotalDistID: `${contractID}-a`, name: '主线', totalDist: distance }],
    strength: [],
    characteristic: [],
    slumpDeviation: 0,
    pump: [],
    navRoutes: [],
    geoFence: { type: 'circle', center: createSiteLocation(world, tid, distance), radius: 200 },
    distance,
  })
}

/** Generates a location for a site from its distance by road, because trucks need a destination. */
function createSiteLocation(world: World, tid: string, distance: number): LonLat {
  const [lon, lat] = world.tenants.find(tid)?.geoFence.center ?? [0, 0]
  const degrees = distance / ROAD_FACTOR / KM_PER_DEGREE
  return [Number((lon + degrees * 0.8).toFixed(6)), Number((lat + degrees * 0.6).toFixed(6))]
}

/** Ratio of the distance by road to the straight line. */
export const ROAD_FACTOR = 1.2
const KM_PER_DEGREE = 105
