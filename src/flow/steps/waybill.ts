import { step } from '../parts/step'

/** Loads the current waybill, and selects its order and project for the next steps. */
export const funcFetchWaybillInfo = step({
  onFailure: 'end',
  isDisplayStep: true,
  async run(root) {
    const { data: waybill } = await root.fetchWaybillInfo({ id: root.getWaybillOID() })
    root.setOrderOID(waybill)
    root.setProjectOID(waybill)
  },
})

/** Reloads the current waybill's row in the list. */
export const funcRefreshWaybillByOID = step({
  needsInput: false,
  onFailure: 'end',
  run: (root) => root.refreshWaybillByOID({ id: root.getWaybillOID() }),
})
