import { Clock } from './clock'
import { Collection } from './collection'
import { Credentials } from './credentials'
import { seedMessages } from './seed/messages'
import { seedPeople } from './seed/people'
import { seedReference } from './seed/reference'
import { seedTenants } from './seed/tenants'
import type {
  ChatAccount,
  CodeReference,
  ConfigEntry,
  Feature,
  Grade,
  Job,
  Plant,
  Registration,
  Release,
  Session,
  SmsCode,
  StoredFile,
  TaskMessage,
  Tenant,
  User,
} from './types'

/** Everything the gateways know: linked records under one clock. */
export class World {
  readonly clock = new Clock()
  readonly credentials = new Credentials()

  readonly tenants = new Collection<Tenant>('tid', 'plant')
  readonly users = new Collection<User>('id', 'user')
  readonly sessions = new Collection<Session>('token', 'session')
  readonly smsCodes = new Collection<SmsCode>('mobileNo', '')
  readonly jobs = new Collection<Job>('sid', 'job')
  readonly registrations = new Collection<Registration>('sid', 'registration')
  readonly plants = new Collection<Plant>('mixerID', 'mixer')
  readonly grades = new Collection<Grade>('strengthID', 'grade')
  readonly features = new Collection<Feature>('featureID', 'feature')
  readonly codes = new Collection<CodeReference>('code', '')
  readonly configs = new Collection<ConfigEntry>('key', '')
  readonly releases = new Collection<Release>('platform', '')
  readonly messages = new Collection<TaskMessage>('taskMsgID', 'message')
  readonly chatAccounts = new Collection<ChatAccount>('userID', 'usr')
  readonly files = new Collection<StoredFile>('uri', 'file')
  /** File-service tokens in use. */
  readonly fileTokens = new Set<string>()

  /** `tell` says what reaches people otherwise than through the client, such as an SMS. */
  constructor(readonly tell: (text: string) => void = () => undefined) {}
}

export interface WorldOptions {
  now?: string
  tell?: (text: string) => void
}

/** A fresh world; its day begins with the same records each time. */
export function createWorld({ now, tell }: WorldOptions = {}): World {
  const world = new World(tell)
  if (now) world.clock.set(now)
  seedTenants(world)
  seedReference(world)
  seedPeople(world)
  seedMessages(world)
  return world
}
