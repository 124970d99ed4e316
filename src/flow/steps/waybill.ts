import { step } from './skeleton'

/** Loads the current waybill and points at its order and project, which the next steps load. */
export const funcFetchWaybillInfo = step({
  onFailure: 'end',
  async act(root) {
    const { data: waybill } = await root.fetchWaybillInfo({ id: root.getWaybillOID() })
    root.setOrderOID(waybill)
    root.setProjectOID(waybill)
  },
})

/** Brings the current waybill's row of the list up to date. */
export const funcRefreshWaybillByOID = step({
  asks: false,
  onFailure: 'end',
  act: (root) => root.refreshWaybillByOID({ id: root.getWaybillOID() }),
})
