import { h, type FunctionalComponent } from 'vue'
import type { PanelConfig } from '@/common/charts/analysis'
import { mapRows, type FieldTitles } from '@/config/vocabulary/tables'
import type { RiskRecord } from '@/store/records/boss'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { bossRequest } from './bossChart'
import RiskRecords from './RiskRecords.vue'

interface RiskKind {
  title: string
  /** The fields that a record of this kind shows, and their titles. */
  fields: FieldTitles<keyof RiskRecord>
}

export interface ShownRisks extends RiskKind {
  records: RiskRecord[]
}

/** Hearings, lawsuits, notices and new cases of the enterprises that the company watches. */
export const CompRisksForJudicial = riskRecords('fetchRiskEnterprisesForJudicial', 'fetchBossRisksForJudicial', {
  1: {
    title: '开庭公告',
    fields: { date: '开庭日期', reason: '案由', plaintiff: '上诉人', defendant: '被上诉人' },
  },
  2: {
    title: '法律诉讼',
    fields: { date: '开庭日期', reason: '案由', plaintiff: '原告', defendant: '被告' },
  },
  3: {
    title: '法院公告',
    fields: { date: '刊登日期', announcement_type: '公告类型', plaintiff: '上诉人', defendant: '被诉方' },
  },
  4: {
    title: '立案信息',
    fields: { date: '开庭日期', plaintiff: '原告', defendant: '被告' },
  },
})

/** Penalties and pledges of the enterprises that the company watches. */
export const CompRisksForBusiness = riskRecords('fetchRiskEnterprisesForBusiness', 'fetchBossRisksForBusiness', {
  5: {
    title: '行政处罚',
    fields: { date: '处罚决定日期', reason: '列入原因', deciding_organ: '决定机关', enterprise_name: '关联企业' },
  },
  6: {
    title: '股权出质',
    fields: { date: '股权出质设立登记日期', stock_right: '出质股权数额', pawnee: '质权人', pledgor: '出质人' },
  },
})

function riskRecords(
  enterprisesRequest: 'fetchRiskEnterprisesForJudicial' | 'fetchRiskEnterprisesForBusiness',
  recordsRequest: 'fetchBossRisksForJudicial' | 'fetchBossRisksForBusiness',
  kinds: Readonly<Record<string, RiskKind>>,
): FunctionalComponent<{ title?: string }> {
  const chart: PanelConfig<ShownRisks> = {
    controls: [
      { key: 'enterpriseName', label: '企业名称', names: bossRequest(enterprisesRequest), all: true },
      { key: 'riskType', tabs: Object.entries(kinds).map(([value, { title }]) => ({ title, value })) },
    ],
    load: async (query, signal) => {
      const { title = '', fields = {} } = kinds[query.riskType ?? ''] ?? {}
      // The labels have a space before the colon, as in "案由 :". `FieldList` appends only the colon.
      const titles = mapRows(fields as Record<string, string>, (text) => `${text} `)
      return {
        title,
        fields: titles,
        records: toDisplayedRecords(await bossRequest(recordsRequest)(query, signal), fields),
      }
    },
  }
  return ({ title }) => h(RiskRecords, { chart, title })
}

const MAX_RECORDS = 20

/** Returns the first records for display. Missing texts are empty, so that all records have the same lines. */
export function toDisplayedRecords(records: readonly RiskRecord[], fields: RiskKind['fields']): RiskRecord[] {
  return records.slice(0, MAX_RECORDS).map((record) => ({
    ...mapRows(fields as Record<keyof RiskRecord, string>, (_title, field) => record[field] ?? ''),
    date: IsoDateUtil.time2LocalDate(record.date),
    sid: record.sid,
  }))
}
