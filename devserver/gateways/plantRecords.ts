import { GatewayError, type SignedInCall } from '../route'
import type { Collection } from '../world/collection'

export interface PlantRecord {
  tid: string
  state?: unknown
}

/** Returns the records of the plant that the caller is signed in to. */
export function getPlantRecords<T extends PlantRecord>({ session }: SignedInCall, { rows }: Collection<T>): T[] {
  return rows.filter(({ tid }) => tid === session.tid)
}

/** Returns the record with the given id, by default the one in the URL. Throws if the plant has no such record. */
export function requireRecord<T extends PlantRecord>(
  { session, params }: SignedInCall,
  records: Collection<T>,
  { id = params.id, refusal = 'not found' }: { id?: unknown; refusal?: string } = {},
): T {
  const record = records.find(id)
  if (!record || record.tid !== session.tid) throw new GatewayError(refusal)
  return record
}

/** Throws if the id in the URL is that of another user. */
export function requireSameUser({ params, user }: SignedInCall): void {
  if (params.id !== user.id) throw new GatewayError('access denied')
}
