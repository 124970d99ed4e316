/** The waybill that a message links to. */
export interface WaybillLink {
  taskDetailNo: string
  waybillID: string
  orderID: string
}

const LINK_PATTERN = /@#(.*?)#@/g

/** Returns the text for a link to a waybill, in the format that all apps of this chat understand. */
export function formatWaybillLink({ taskDetailNo, waybillID, orderID }: WaybillLink): string {
  return `【我想和你讨论一下有关于货单编号为@#${taskDetailNo}#@的事情，点击该条消息查看详情@#${waybillID}#@@#${orderID}#@】`
}

/** Returns the link in a message and the text to show, or undefined if there is no link. */
export function parseWaybillLink(content: string): { text: string; link: WaybillLink } | undefined {
  const pieces: string[] = []
  const text = content.replace(LINK_PATTERN, (piece, inner: string) => {
    pieces.push(inner)
    // Shows the number of the waybill, and hides the two ids.
    return [inner, '', ''][pieces.length - 1] ?? piece
  })
  const [taskDetailNo = '', waybillID = '', orderID = ''] = pieces
  if (![waybillID, orderID].every((id) => /^[\w-]+$/.test(id))) return undefined
  return { text, link: { taskDetailNo, waybillID, orderID } }
}
