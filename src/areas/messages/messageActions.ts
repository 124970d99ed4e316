import { navigation } from '@/app/navigation'
import { openOrder } from '@/common/orders/openOrder'
import { openWaybill } from '@/common/waybills/openWaybill'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { setMessageBoxBadge } from '@/flow/steps/msgbox'
import type { TaskMessage } from '@/store/records/message'
import { usePipeStore } from '@/store/modules/pipe'
import { usePumpStore } from '@/store/modules/pump'
import { useLoginStore } from '@/store/modules/login'
import { useOrderStore } from '@/store/modules/order'
import { useAppStore } from '@/store/modules/app'
import { useDriverauxiliaryStore } from '@/store/modules/driverauxiliary'
import { useDriverStore } from '@/store/modules/driver'
import { useCarStore } from '@/store/modules/car'
import { useMessageStore } from '@/store/modules/message'
import { notify } from '@/store/notify'
import { saveScrollPosition } from '@/util/scrollPosition'
import { isCarMessage } from './messageCard'

export type MessageAction = '撤回变更' | '撤销反馈' | '开盘确认' | '预约确认' | '消息确认'

/** Opens the page of the message's subject. General notices have none. */
export async function openSubject(message: TaskMessage): Promise<void> {
  const { subtaskType, subtaskID } = message
  if (isCarMessage(message) || subtaskType === 'ptmst_car') return openCar(message.carID ?? subtaskID)
  if (!subtaskType || !subtaskID) return openOrderOf(message)
  saveScrollPosition()
  switch (subtaskType) {
    case 'ptmst_detail':
      return openWaybill({ taskDetailID: subtaskID })
    case 'ptmst_auxiliary':
      useDriverauxiliaryStore().setDriverAuxiliaryOID({ value: subtaskID })
      return navigation.openRoute('driverauxiliaryinfo')
    case 'ptmst_pipe':
      usePipeStore().setPipeTaskOID(subtaskID)
      return navigation.openRoute('pipetaskinfo')
    case 'ptmst_pump':
      usePumpStore().setPumpTaskOID(subtaskID)
      return navigation.openRoute('pumptaskinfo')
    default:
      return openOrderOf(message)
  }
}

/** Opens the page of a truck. The driver's own truck has a page with more actions. */
function openCar(carID: string | undefined): void {
  if (!carID) return
  saveScrollPosition()
  if (useDriverStore().getDriverFocuseMixerOID === carID) {
    useDriverStore().setMyCarInfo({ carID, boundFlag: useDriverStore().getDriverFocuseMixerBoundFlag })
    return navigation.openRoute('mycarinfo')
  }
  useCarStore().setCarOID({ value: carID })
  navigation.openRoute('carinfo')
}

async function openOrderOf({ taskID }: TaskMessage): Promise<void> {
  if (!taskID) return
  if (useLoginStore().getUserRoleGroup?.name === 'driver') return notify('不允许查看订单！')
  const { data } = await useOrderStore().readOrder({ id: taskID })
  saveScrollPosition()
  openOrder(data)
}

/** Actions on a message. Each resolves to true if the list has to be reloaded. */
export const actions: Record<MessageAction, (message: TaskMessage) => Promise<boolean>> = {
  async 撤销反馈(message) {
    const { taskMsgID, type, taskID = '', carID = '', subtaskID = '' } = message
    const { results } = await runFlow(FlowTable.common.cancelReport, { cancelReport: () => ({ id: taskMsgID }) })
    // If the request failed, the report may have changed.
    if (!results.isHandleResult) return true
    // `removeLastReport` uses the ID that belongs to the type of the report.
    const subtaskIDs = { taskDetailID: subtaskID, auxiliaryID: subtaskID, pumpTaskID: subtaskID, pipeTaskID: subtaskID }
    useAppStore().removeLastReport({ value: { msgType: type, taskID, carID, ...subtaskIDs } })
    return false
  },

  async 撤回变更({ taskMsgID, subtaskID, taskID }) {
    const { cancelOrderAlterForRefreshMsg } = FlowTable.construction_manager
    const { stoppedAt } = await runFlow(cancelOrderAlterForRefreshMsg, {
      cancelOrderAlter: () => ({ id: subtaskID, taskID }),
      refreshMessageByOID: () => ({ id: taskMsgID }),
    })
    // If the request failed, the report may have changed.
    return stoppedAt !== undefined
  },

  开盘确认: openAppointment,
  预约确认: openAppointment,

  async 消息确认({ taskMsgID }) {
    await useMessageStore().processMsg({ id: taskMsgID })
    useMessageStore().setMessageUnreadNum({ value: { total: Math.max(useMessageStore().getMessageUnreadNum - 1, 0) } })
    setMessageBoxBadge()
    return false
  },
}

async function openAppointment(message: TaskMessage): Promise<boolean> {
  if (!message.taskID) return false
  useOrderStore().setOrderOID({ taskID: message.taskID })
  useMessageStore().setSingleMessage(message)
  saveScrollPosition()
  navigation.openRoute('appointment')
  return false
}
