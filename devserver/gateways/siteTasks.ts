import { route, type Route, type SignedInCall } from '../route'
import {
  sendPumpTasks,
  arrangePipemen,
  arrangePump,
  confirmInPlace,
  finishPipes,
  setPumpDuty,
} from '../world/logic/siteTasks'
import type { PipeTask, PumpTask } from '../world/plantTypes'
import { requireRecord } from './plantRecords'
import { detail, list, transition, now } from './recordRoutes'

const isPumpman = ({ pumpmans = [] }: PumpTask, { user }: SignedInCall): boolean =>
  pumpmans.some(({ pumpmanID }) => pumpmanID === user.id)
const isPipeman = ({ pipemans = [] }: PipeTask, { user }: SignedInCall): boolean =>
  pipemans.some(({ pipemanID }) => pipemanID === user.id)
const setUpdateTime = (call: SignedInCall): { updateTime: string } => ({ updateTime: now(call) })

/** Tasks of pump crews and pipemen, and the assignment of people to them. */
export const siteTasks: Route[] = [
  list('PRD_PUMP_TASK_PUMPMAN_URL/:id', 'pumpTasks', isPumpman),
  detail('PRD_PUMP_TASK_URL', 'pumpTasks'),
  transition('PRD_PUMP_TASK_START_URL', 'pumpTasks', {
    from: ['ppts_new'],
    to: 'ppts_executing',
    isAllowed: isPumpman,
    set: (call, task) => {
      confirmInPlace(call.world, call.user, task)
      return setUpdateTime(call)
    },
  }),
  transition('PRD_PUMP_TASK_COMPLETE_URL', 'pumpTasks', {
    from: ['ppts_executing'],
    to: 'ppts_done',
    isAllowed: isPumpman,
    set: setUpdateTime,
  }),
  transition('PRD_TASK_PUMPS_URL', 'orders', ({ world, body }, order) => arrangePump(world, order, body), 'POST'),
  route('PUT', 'PRO_PUMP_TASK_BATCH_APPLY_URL', (call) => {
    const ids: unknown[] = Array.isArray(call.body.taskIDs) ? call.body.taskIDs : []
    for (const order of ids.map((id) => requireRecord(call, call.world.orders, { id })))
      sendPumpTasks(call.world, order)
    return {}
  }),
  transition('PUMP_PUMPMAN_ON_DUTY_URL', 'cars', ({ world, user }, car) => setPumpDuty(world, car, user)),
  transition('PUMP_PUMPMAN_OFF_DUTY_URL', 'cars', ({ world }, car) => setPumpDuty(world, car, undefined)),

  list('PRD_PIPE_TASK_PIPEMAN_URL/:id', 'pipeTasks', isPipeman),
  list('PRD_PIPE_TASK_URL', 'pipeTasks'),
  detail('PRD_PIPE_TASK_URL', 'pipeTasks'),
  transition('PRD_PIPE_TASK_URL', 'pipeTasks', ({ world, body }, task) => arrangePipemen(world, task, body.pipemans)),
  transition('PRD_PIPE_TASK_START_URL', 'pipeTasks', {
    from: ['ppts_new'],
    to: 'ppts_executing',
    isAllowed: isPipeman,
    set: setUpdateTime,
  }),
  transition('PRD_PIPE_TASK_COMPLETE_URL', 'pipeTasks', ({ world, user, body }, task) =>
    finishPipes(world, user, task, body),
  ),
]
