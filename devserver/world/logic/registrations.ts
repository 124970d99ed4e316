import { DEMO_ACCOUNTS, type DemoRole } from '../../accounts'
import type { Car } from '../plantTypes'
import { RIGHTS } from '../rights'
import { toSiteContacts } from '../seed/projects'
import type { Registration, User } from '../types'
import type { World } from '../world'
import { REVIEW_DELAY_MS } from './reports'

/** Demo role for each job. Users with any other job become customers. */
const ROLES: Readonly<Record<string, DemoRole>> = {
  调度员: 'scheduler',
  搅拌车司机: 'driver',
  泵工: 'pump',
  试验员: 'lab',
  材料车司机: 'materialDriver',
  // Applications from the edition zel have no job.
  '': 'zel',
}

/** Accepts users who applied to a plant some minutes ago. */
export function approveRegistrations(world: World): void {
  const due = world.clock.now().getTime() - REVIEW_DELAY_MS
  for (const application of world.registrations.rows) {
    const user = world.users.rows.find(({ mobileNo }) => mobileNo === application.mobileNo)
    const isDue = application.state === 'pending' && Date.parse(application.createTime) <= due
    if (user && application.tid && isDue) approveRegistration(world, user, application)
  }
}

function approveRegistration(world: World, user: User, application: Registration): void {
  const { tid, job } = application
  const role = ROLES[job] ?? 'customer'
  const title = DEMO_ACCOUNTS.find((account) => account.role === role)?.title ?? ''
  Object.assign(application, { state: 'passed', updateTime: world.clock.text() })
  user.tids = [...new Set([...user.tids, tid])]
  user.roles = [...user.roles, { name: title }]
  user.rights = [...new Set([...user.rights, ...RIGHTS[role]])]

  // Assign a site, a truck or a pump, because the user's screens would otherwise be empty.
  const isFree = (car: Car): boolean => car.tid === tid && !car.driverID
  const project = world.projects.rows.find((one) => one.tid === tid && one.state === 'scs_progressing')
  const truck = world.cars.rows.find((car) => isFree(car) && car.species === 'scsp_mixer')
  const pump = world.cars.rows.find((car) => isFree(car) && car.species !== 'scsp_mixer')
  if (role === 'customer') project?.constructionManager.push(...toSiteContacts(user))
  if (role === 'driver' && truck) truck.driverIDs += `,${user.id}`
  if (role === 'pump' && pump) pump.pumpManIDs += `,${user.id}`
}
