import type { Route } from '../route'
import { detail, list } from './recordRoutes'

export const projects: Route[] = [
  list('PROJECTS_URL', 'projects'),
  detail('PROJECTS_URL', 'projects'),
  list('SALEMAN_CONTRACT_URL/:id', 'projects', ({ salesman }, { user }) =>
    salesman?.some(({ userID }) => userID === user.id),
  ),
  list('PROJECTS_CUSTOMER_MANAGER_URL/:id', 'projects', ({ constructionManager }, { user }) =>
    constructionManager?.some(({ contactID }) => contactID === user.id),
  ),
  list('PROJECTS_CUSTOMER_WORKER_URL/:id', 'projects', ({ constructionMember }, { user }) =>
    constructionMember?.some(({ contactID }) => contactID === user.id),
  ),

  list('CUSTOMERS_URL', 'customers'),
  detail('CUSTOMERS_URL', 'customers'),
]
