import type { ListFilter } from '@/common/list/ListPage.vue'
import { FILTER_PERIODS_PAST, FILTER_RECOGNITION_RESULTS } from '@/config/vocabulary/filterOptions'
import type { LearingPicBatch, ScreenInfo } from '@/store/records/aggregate'
import type { SearchFilterData } from '@/store/searchData'
import { convertFilterDate } from '@/util/filterSpans'
import { IsoDateUtil } from '@/util/isoDateUtil'

type BatchFilter = 'type' | 'createTime' | 'result'

const ALL = { name: '全部', value: 'all' }

export function batchFilters(standards: readonly ScreenInfo[]): ListFilter<BatchFilter>[] {
  const types = standards.map(({ screenName }) => ({ name: screenName, value: screenName }))
  return [
    { field: 'type', title: '石子类型', heading: '选择石子类型', options: [ALL, ...types], single: true },
    { field: 'createTime', title: '识别时间', heading: '选择识别时间', options: FILTER_PERIODS_PAST, single: true },
    {
      field: 'result',
      title: '识别结果',
      heading: '选择识别结果',
      options: FILTER_RECOGNITION_RESULTS,
      single: true,
    },
  ]
}

export function batchQuery({ filter }: SearchFilterData<BatchFilter>) {
  const [type] = filter.type
  const [result] = filter.result
  const [start, end] = convertFilterDate(filter.createTime[0]).map(IsoDateUtil.time2LocalTimeSecond)
  return {
    ...(type && { stoneType: String(type.value) }),
    ...(start && end && { timeStart: start, timeEnd: end }),
    ...(result && { showEffective: result.name === '识别成功' }),
  }
}

/** Returns the lines of a batch's card. `data` is missing until the batch has results. */
export function batchTexts({ data, sort, creatorName }: LearingPicBatch): readonly string[] {
  if (!data) return ['无汇总数据']
  return [
    `石子类型: ${data.stoneType ?? ''}`,
    `批次号: ${sort}`,
    `实验人员: ${creatorName ?? ''}`,
    `总颗粒数: ${data.totalQty || '老版本数据未统计'}`,
  ]
}
