/** What a message asks to talk about. */
export interface WaybillLink {
  taskDetailNo: string
  waybillID: string
  orderID: string
}

const PIECE = /@#(.*?)#@/g

/** The text that all clients of the chat know as a link to a waybill. */
export function waybillLinkText({ taskDetailNo, waybillID, orderID }: WaybillLink): string {
  return `【我想和你讨论一下有关于货单编号为@#${taskDetailNo}#@的事情，点击该条消息查看详情@#${waybillID}#@@#${orderID}#@】`
}

/** The link in a message, and the text that is left to see; a message without one gives nothing. */
export function readWaybillLink(content: string): { text: string; link: WaybillLink } | undefined {
  const pieces: string[] = []
  const text = content.replace(PIECE, (piece, inner: string) => {
    pieces.push(inner)
    return [inner, '', ''][pieces.length - 1] ?? piece
  })
  const [taskDetailNo = '', waybillID = '', orderID = ''] = pieces
  if (![waybillID, orderID].every((id) => /^[\w-]+$/.test(id))) return undefined
  return { text, link: { taskDetailNo, waybillID, orderID } }
}
