import { GATEWAY_PREFIXES } from '@/config/endpointPaths'
import type { EndpointName } from '@/config/endpoints'
import type { CheckParty, CheckState } from '@/store/records/waybill'
import { createPdf } from '../pdf'
import type { Fields } from '../query'
import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { createTempProject } from '../world/logic/projects'
import { recordCheck } from '../world/logic/waybills'
import { requireRecord } from './plantRecords'
import { pqeService } from './pqe'
import { list } from './recordRoutes'

const PARTIES: readonly CheckParty[] = ['ptdct_customer', 'ptdct_sale', 'ptdct_producer']
const CHECKS: readonly CheckState[] = ['ptdccs_normal', 'ptdccs_abnormal']

/** Temporary contracts, checks of the volumes on signed waybills, printed documents and stock lists. */
export const paperwork: Route[] = [
  pqeService('PQE_CONTRACT_CREATE_TEMP_URL', ({ world, session, user, body }) =>
    createTempProject(world, session.tid, user, body),
  ),

  pqeService('PQE_CREATE_TASK_DETAIL_CHECK_URL', (call) => {
    const { type, checkState, actualSignVolume, reason } = call.body
    // Departments that represent none of the parties, such as finance, send null.
    const party = type === null ? 'others' : PARTIES.find((one) => one === type)
    const state = CHECKS.find((one) => one === checkState)
    if (!party || !state) throw new GatewayError('对账信息有误')
    const waybill = requireRecord(call, call.world.waybills, { id: call.body.prdTaskDetailSid, refusal: '货单不存在' })
    recordCheck(waybill, party, {
      checkState: state,
      actualSignVolume: Number(actualSignVolume),
      reason: text(reason),
    })
    return undefined
  }),
  pqeService('PQE_QUERY_PRD_TASK_DETAIL_INFO_URL', (call) => {
    const waybill = requireRecord(call, call.world.waybills, { id: call.body.prdTaskDetailSid, refusal: '货单不存在' })
    return waybill.checks
  }),

  printService('PQE_REPORT_TASK_PDF_JOBID', (call) => {
    const order = requireRecord(call, call.world.orders, { id: call.body.sid, refusal: '订单不存在' })
    return ['Mix design', `No. ${order.taskNo}`, `Grade ${order.strengthNo}`, `Slump ${order.slump ?? '-'} mm`]
  }),
  printService('PQE_REPORT_TASK_DETAIL_PDF_JOBID', (call) => {
    const waybill = requireRecord(call, call.world.waybills, { id: call.body.sid, refusal: '货单不存在' })
    const { taskDetailNo, strengthNo, totalVolume, carNo, createTime } = waybill
    return [
      'Delivery ticket',
      `No. ${taskDetailNo}`,
      `Grade ${strengthNo}`,
      `${totalVolume} m3`,
      `Truck ${carNo}`,
      createTime,
    ]
  }),
  /** The document is ready at the second request. */
  route('POST', 'PQE_PRINT_REPORT_PROGRESS', ({ world, body }) => {
    const job = world.printJobs.find(body.jobId)
    if (!job) return { data: { msg: '打印任务不存在', pdfUrl: '' } }
    job.requestCount += 1
    return { data: { msg: '', pdfUrl: job.requestCount > 1 ? job.pdfUrl : '' } }
  }),

  list('INVENTORY_URL', 'stock'),
]

/** Creates a PDF in the file service. Its URL contains the caller's file token. */
function printService(url: EndpointName, getLines: (call: SignedInCall) => string[]): Route {
  return pqeService(url, (call) => {
    const { world, body } = call
    const fsToken = requireFileToken(call.world.fileTokens, body)
    const bytes = createPdf(getLines(call))
    const jobId = world.printJobs.newID()
    const uri = `/fs/files/print/${jobId}.pdf`
    world.files.add({ uri, filename: text(body.fileName), type: 'application/pdf', bytes })
    const pdfUrl = `${GATEWAY_PREFIXES.base}/api/v1${uri}?token=${fsToken}`
    world.printJobs.add({ jobId, pdfUrl, requestCount: 0 })
    return { jobId }
  })
}

function requireFileToken(tokens: ReadonlySet<string>, { fsToken }: Fields): string {
  if (!tokens.has(text(fsToken))) throw new GatewayError('文件服务登录失效')
  return text(fsToken)
}
