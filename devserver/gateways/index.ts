import type { Route } from '../route'
import { cars } from './cars'
import { chats } from './chats'
import { files } from './files'
import { messages } from './messages'
import { orders } from './orders'
import { projects } from './projects'
import { registration } from './registration'
import { releases } from './releases'
import { services } from './services'
import { smsCodes } from './smsCodes'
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
]
