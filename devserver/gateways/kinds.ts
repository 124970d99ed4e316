import type { Collection } from '../world/collection'
import type { World } from '../world/world'
import type { PlantRecord } from './plantRecords'

/** Names of the collections whose records belong to a plant. */
export type Kind = {
  [K in keyof World]: World[K] extends Collection<infer T> ? (T extends PlantRecord ? K : never) : never
}[keyof World]

export type RecordOf<K extends Kind> = World[K] extends Collection<infer T> ? T & PlantRecord : never

interface KindOptions<T> {
  /** Fields searched for a keyword; all text and number fields if absent. */
  keywordFields?: readonly (keyof T & string)[]
  /** Field whose filter also matches a part of the text. */
  partialField?: keyof T & string
  /** Values that filters compare in place of the record's own fields. */
  getFilterValues?: (record: T) => Partial<T>
  /** Returns related records by relation name, for filters such as `PrdTaskProportion@EXISTS`. */
  related?: (rows: readonly T[]) => Readonly<Record<string, readonly object[]>>
  /** Error messages for a record that is missing or in the wrong state. */
  missing?: string
  wrongState?: string
}

export const kinds: { readonly [K in Kind]?: KindOptions<RecordOf<K>> } = {
  orders: {
    keywordFields: ['taskNo', 'projectName', 'projectShortName', 'customerName', 'constructionSite'],
    // Orders without an arranged time are filtered by their planned, approved or booked time.
    getFilterValues: ({ arrangeTime, etSchedulerBegin, etSalesmanBegin, estimatedTime }) => ({
      arrangeTime: arrangeTime || etSchedulerBegin || etSalesmanBegin || estimatedTime,
    }),
    related: (rows) => ({
      PrdTaskProportion: rows.flatMap(({ taskID, prdTaskProportion = [] }) =>
        prdTaskProportion.map((recipe) => ({ ...recipe, TaskSid: taskID })),
      ),
    }),
  },
  waybills: {
    partialField: 'taskDetailNo',
    keywordFields: [
      'taskDetailNo',
      'projectName',
      'projectShortName',
      'constructionSite',
      'carNo',
      'carPlateNumber',
      'driverName',
    ],
  },
  projects: { keywordFields: ['projectName', 'projectShortName', 'contractNo', 'customerName'] },
  cars: { keywordFields: ['code', 'plateNumber', 'onDutyDriverName'], missing: 'vehicle not found' },
  pumpTasks: { keywordFields: ['taskNo', 'pumpTaskNo', 'projectName', 'pumpCarNo'] },
  pipeTasks: { keywordFields: ['taskNo', 'pipeTaskNo', 'projectName', 'pumpCarNo'] },
  messages: { wrongState: 'order message has been processed' },
  auxiliaryBills: {
    keywordFields: ['auxiliaryNo', 'typeName', 'projectName'],
    wrongState: 'auxiliary task state error',
  },
  recipes: { missing: '配比不存在' },
}
