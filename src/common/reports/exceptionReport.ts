import { findReportType, type ReportGroup } from '@/config/vocabulary/reportTypes'
import type { TaskMessage } from '@/store/records/message'

export type Party = '施工方' | '供应方' | '其他'

export interface ReportChoices {
  /** Causes, each with the party that is responsible for it. */
  exception?: Readonly<Record<string, Party>>
  handle: readonly string[]
  handleTime?: readonly string[]
}

/** The user's input. Fields without input are empty strings. */
export interface ReportValues {
  exceptionSelected: string
  exceptionText: string
  handleSelected: string
  handleText: string
  handleTimeSelected: string
}

/** Describes what users can report about a record. */
export interface ReportSubject {
  group: ReportGroup
  /** Fields that identify the record in the message. */
  about: Pick<Partial<TaskMessage>, 'taskID' | 'taskNo' | 'projectName' | 'subtaskType' | 'subtaskID' | 'subtaskNo'>
  /** Returns the choices that are offered for the selected handling. */
  choices: (handling: string) => ReportChoices
  /** Initial values of the form. */
  initialValues: Partial<ReportValues>
  /** The user chooses the handling first, because the causes depend on it. */
  handlingFirst?: boolean
  /** The responsible party if the user has not selected a cause; "其他" by default. */
  partyOfTypedCause?: ''
}

/** Offers the same choices for every handling, and preselects the first of each kind. */
export function fixedChoices(choices: ReportChoices): Pick<ReportSubject, 'choices' | 'initialValues'> {
  const { exception = {}, handle, handleTime = [] } = choices
  return {
    choices: () => choices,
    initialValues: {
      exceptionSelected: Object.keys(exception)[0] ?? '',
      handleSelected: handle[0] ?? '',
      handleTimeSelected: handleTime[0] ?? '',
    },
  }
}

export function reportMessage(
  subject: ReportSubject,
  values: ReportValues,
  role: { name?: string; title?: string } = {},
): Partial<TaskMessage> {
  const { exceptionSelected, exceptionText, handleSelected } = values
  const { exception = {} } = subject.choices(handleSelected)
  const reportType = findReportType(subject.group, handleSelected, role.name === 'sale')
  return {
    ...subject.about,
    category: 'ptmcr_report',
    type: reportType?.type,
    title: reportType?.title,
    body: reportText(subject, values),
    params: JSON.stringify({
      responsibleParty: exception[exceptionSelected] ?? subject.partyOfTypedCause ?? '其他',
      suspendReason: exceptionSelected,
      suspendNotes: exceptionText,
      role: role.title,
    }),
  }
}

/** Joins the values into sentences. In an order's report, a comma links the cause to the request. */
function reportText({ group, choices }: ReportSubject, values: ReportValues): string {
  const { exception, handleTime } = choices(values.handleSelected)
  const [causeEnd, sentenceEnd] = group === 'order' ? [', ', '。 '] : ['。', '。']
  const cause = exception ? joined(values.exceptionSelected, values.exceptionText) : ''
  const handling = joined(values.handleSelected, values.handleText)
  const time = handleTime ? values.handleTimeSelected : ''
  const text = [
    cause && cause + causeEnd,
    handling && `请求${handling}${sentenceEnd}`,
    time && `预计处理时间: ${time}${sentenceEnd}`,
  ]
  return `${text.join('').slice(0, -sentenceEnd.length)}。`
}

function joined(chosen: string, typed: string): string {
  return [chosen, typed].filter(Boolean).join(',')
}
