import { listRows } from '../query'
import { route, type Route, type SignedInCall } from '../route'
import type { Project } from '../world/plantTypes'
import { checkOwn, found, ofPlant } from './plantRecords'

const keywordFields = ['projectName', 'projectShortName', 'contractNo', 'customerName'] as const

export const projects: Route[] = [
  route('GET', 'PROJECTS_URL', (call) => listRows(ofPlant(call, call.world.projects), call.query, { keywordFields })),
  route('GET', 'PROJECTS_URL/:id', (call) => ({ data: found(call, call.world.projects) })),

  own('SALEMAN_CONTRACT_URL', ({ salesman }, id) => salesman.some(({ userID }) => userID === id)),
  own('PROJECTS_CUSTOMER_MANAGER_URL', ({ constructionManager }, id) =>
    constructionManager.some(({ contactID }) => contactID === id),
  ),
  own('PROJECTS_CUSTOMER_WORKER_URL', ({ constructionMember }, id) =>
    constructionMember.some(({ contactID }) => contactID === id),
  ),

  route('GET', 'CUSTOMERS_URL', (call) => listRows(ofPlant(call, call.world.customers), call.query)),
  route('GET', 'CUSTOMERS_URL/:id', (call) => ({ data: found(call, call.world.customers) })),
]

/** The projects that the caller has to do with in one way. */
function own(
  url: 'SALEMAN_CONTRACT_URL' | 'PROJECTS_CUSTOMER_MANAGER_URL' | 'PROJECTS_CUSTOMER_WORKER_URL',
  belongs: (project: Project, userID: string) => boolean,
): Route {
  return route('GET', `${url}/:id`, (call: SignedInCall) => {
    checkOwn(call)
    const rows = ofPlant(call, call.world.projects).filter((project) => belongs(project, call.user.id))
    return listRows(rows, call.query, { keywordFields })
  })
}
