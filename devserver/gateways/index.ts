import type { Route } from '../route'
import { chats } from './chats'
import { files } from './files'
import { messages } from './messages'
import { registration } from './registration'
import { releases } from './releases'
import { services } from './services'
import { smsCodes } from './smsCodes'
import { tenants } from './tenants'
import { tokens } from './tokens'
import { users } from './users'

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
]
