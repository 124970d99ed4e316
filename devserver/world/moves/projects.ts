import type { Fields } from '../../query'
import { Refusal, text } from '../../route'
import type { Project } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'

/** A contract on the spot, for a customer who has none; it belongs to the salesman who makes it. */
export function createTempProject(world: World, tid: string, user: User, body: Fields): Project {
  const [projectName, customerName, distance] = [text(body.projectName), text(body.customerName), Number(body.distance)]
  if (!projectName || !customerName) throw new Refusal('请填写客户名称和合同名称')
  if (!(distance > 0)) throw new Refusal('运距需大于零')
  if (world.projects.rows.some((project) => project.tid === tid && project.projectName === projectName)) {
    throw new Refusal('合同名称已存在')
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
    geoFence: { type: '', center: world.tenants.find(tid)?.geoFence.center ?? [0, 0], radius: 0 },
    distance,
  })
}
