import type { Route } from '../route'
import { audits } from './audits'
import { auxiliaryBills } from './auxiliaryBills'
import { bosses } from './bosses'
import { bossGroup } from './bossGroup'
import { bossMoney } from './bossMoney'
import { bossProduction } from './bossProduction'
import { cars } from './cars'
import { chats } from './chats'
import { equipment } from './equipment'
import { files } from './files'
import { learning } from './learning'
import { materialReceipts } from './materialReceipts'
import { messages } from './messages'
import { orderGroups } from './orderGroups'
import { orders } from './orders'
import { paperwork } from './paperwork'
import { projects } from './projects'
import { qrCodes } from './qrCodes'
import { recipes } from './recipes'
import { registration } from './registration'
import { releases } from './releases'
import { services } from './services'
import { simulations } from './simulations'
import { siteTasks } from './siteTasks'
import { smsCodes } from './smsCodes'
import { statistics } from './statistics'
import { tenants } from './tenants'
import { tokens } from './tokens'
import { users } from './users'
import { waybills } from './waybills'

export const routes: readonly Route[] = [
  ...tokens,
  ...smsCodes,
  ...users,
  ...registration,
  ...tenants,
  ...files,
  ...releases,
  ...messages,
  ...services,
  ...chats,
  ...projects,
  ...orders,
  ...waybills,
  ...cars,
  ...orderGroups,
  ...auxiliaryBills,
  ...siteTasks,
  ...qrCodes,
  ...materialReceipts,
  ...audits,
  ...paperwork,
  ...recipes,
  ...equipment,
  ...learning,
  ...simulations,
  ...statistics,
  ...bosses,
  ...bossGroup,
  ...bossMoney,
  ...bossProduction,
]
