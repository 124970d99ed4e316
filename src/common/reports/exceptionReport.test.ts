import { expect, it } from 'vitest'
import { fixedChoices, reportMessage, type ReportSubject, type ReportValues } from './exceptionReport'

const EMPTY_VALUES = {
  exceptionSelected: '',
  exceptionText: '',
  handleSelected: '',
  handleText: '',
  handleTimeSelected: '',
}
const driverChoices = fixedChoices({
  exception: { 轮胎炸了: '供应方' },
  handle: ['请求转料', '其他方案'],
  handleTime: ['半小时内'],
})
const waybill: ReportSubject = { group: 'waybill', about: { subtaskID: 'w1' }, partyOfTypedCause: '', ...driverChoices }
const order: ReportSubject = {
  group: 'order',
  about: { taskID: 'o1' },
  initialValues: {},
  choices: (handling) => ({
    exception: { 压料了: '施工方' },
    handle: ['降低供应速度', '暂停供应'],
    ...(handling === '暂停供应' && { handleTime: ['1小时内'] }),
  }),
}

// The text puts 请求 before the requested action, even if that begins with the same word.
it.each<{ subject: ReportSubject; chosen: Partial<ReportValues>; body: string; title: string; party: string }>([
  {
    subject: waybill,
    chosen: driverChoices.initialValues,
    body: '轮胎炸了。请求请求转料。预计处理时间: 半小时内。',
    title: '请求转料',
    party: '供应方',
  },
  {
    subject: waybill,
    chosen: {
      exceptionText: '漏浆',
      handleSelected: '其他方案',
      handleText: '需要吊车',
      handleTimeSelected: '半小时内',
    },
    body: '漏浆。请求其他方案,需要吊车。预计处理时间: 半小时内。',
    title: '货单其他异常回报',
    party: '',
  },
  {
    subject: order,
    // The user chose the time before they changed the request to one that has none.
    chosen: { exceptionSelected: '压料了', handleSelected: '降低供应速度', handleTimeSelected: '1小时内' },
    body: '压料了, 请求降低供应速度。',
    title: '降低供应速度',
    party: '施工方',
  },
  {
    subject: order,
    chosen: {
      exceptionSelected: '压料了',
      exceptionText: '泵管堵塞',
      handleSelected: '暂停供应',
      handleTimeSelected: '1小时内',
    },
    body: '压料了,泵管堵塞, 请求暂停供应。 预计处理时间: 1小时内。',
    title: '暂停供应',
    party: '施工方',
  },
  {
    subject: order,
    chosen: { handleText: '请尽快联系' },
    body: '请求请尽快联系。',
    title: '业务员端其他异常回报',
    party: '其他',
  },
])('reports $body', ({ subject, chosen, body, title, party }) => {
  const message = reportMessage(subject, { ...EMPTY_VALUES, ...chosen }, { name: 'sale', title: '业务端' })
  expect(message).toMatchObject({ ...subject.about, category: 'ptmcr_report', body, title })
  expect(JSON.parse(message.params ?? '')).toEqual({
    responsibleParty: party,
    suspendReason: chosen.exceptionSelected ?? '',
    suspendNotes: chosen.exceptionText ?? '',
    role: '业务端',
  })
})
