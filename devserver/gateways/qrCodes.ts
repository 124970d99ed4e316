import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import type { QrCode } from '../world/plantTypes'
import { requireRecord } from './plantRecords'

/** Creates QR codes for waybills and cars, and finds the record of a scanned code. */
export const qrCodes: Route[] = [
  route('POST', 'QRCODE_FIND_AND_CREATE_URL', (call) => {
    const { world, body } = call
    const relationResourceId = text(body.relationResourceId)
    const relationResourceType = text(body.relationResourceType)
    const existing = world.qrCodes.rows.find(
      (code) => code.relationResourceId === relationResourceId && code.relationResourceType === relationResourceType,
    )
    if (existing) return { data: withRelation(call, existing) }
    const code = { quickResponseCodeID: world.qrCodes.newID(), relationResourceId, relationResourceType }
    const data = withRelation(call, code)
    world.qrCodes.add(code)
    return { data }
  }),
  route('POST', 'QRCODE_DISPATCH_URL', (call) => {
    const code = call.world.qrCodes.find(call.body.quickResponseCodeID)
    if (!code || code.relationResourceType !== call.body.relationResourceType) throw new GatewayError('not found')
    return { data: withRelation(call, code) }
  }),
]

function withRelation(call: SignedInCall, code: QrCode): object {
  return { ...code, relationData: relationOf(call, code) }
}

function relationOf(call: SignedInCall, { relationResourceId: id, relationResourceType }: QrCode): object {
  if (relationResourceType === 'sys_car') return requireRecord(call, call.world.cars, { id })
  if (relationResourceType === 'prd_task_detail') return requireRecord(call, call.world.waybills, { id })
  throw new GatewayError('not found')
}
