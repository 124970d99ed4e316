import { seriesDrawing, type Drawing } from '@/common/charts/drawings'
import { tenantName } from '@/store/modules/boss'
import type { GroupTenant, TenantPerVolume } from '@/store/records/boss'
import { withLeader } from './leader'

const AVERAGE_GRADE = '平均标号'

interface Sums {
  /** Sum of cement, mineral powder and fly ash. */
  binder: number
  total: number
  grade: number
}

interface PerVolumeKind {
  fetch: 'fetchBossTenantsConsumeInfo' | 'fetchBossTenantsCostInfo'
  amount: 'perConsumes' | 'perPrice'
  unit: string
  /** Names of the ten values, from bottom to top. */
  labels: readonly string[]
  /**
   * Converts the value to grade C30, so that companies with other grades can be compared. Each point above 30 lowers
   * the value by a fixed amount.
   */
  asC30: (sums: Sums) => number
}

/** The two kinds of values: kilograms of each material per cubic metre, and their costs. */
export const PER_VOLUME = {
  consumes: {
    fetch: 'fetchBossTenantsConsumeInfo',
    amount: 'perConsumes',
    unit: '公斤/方',
    labels: labels('折C30总胶', '扣水容重', '总胶用量'),
    asC30: ({ binder, grade }) => binder - 8 * (grade - 30),
  },
  cost: {
    fetch: 'fetchBossTenantsCostInfo',
    amount: 'perPrice',
    unit: '元/方',
    labels: labels('折C30', '总和', '总胶成本'),
    asC30: ({ total, grade }) => total - 2 * (grade - 30),
  },
} satisfies Record<string, PerVolumeKind>

function labels(asC30: string, total: string, binder: string): readonly string[] {
  return [asC30, total, '外加剂', '砂子', '石', binder, '粉煤灰', '矿粉', '水泥', AVERAGE_GRADE]
}

/** Returns a company's values in the order of the labels; undefined for materials that it has not used. */
function perVolumeValues(
  { aveStrength: grade = 0, value }: TenantPerVolume,
  { amount, asC30 }: PerVolumeKind,
): (number | undefined)[] {
  const lines = (value ?? []).map((line) => ({ type: line.material_type, amount: Number(line[amount] ?? 0) }))
  const sumOf = (selected: typeof lines) => selected.reduce((sum, line) => sum + line.amount, 0)
  const binder = sumOf(lines.filter(({ type }) => [1, 2, 3].includes(type)))
  const total = sumOf(lines)
  const used = new Map(lines.map(({ type, amount }) => [type, amount]))
  const [cement, powder, ash, stone, sand, admixture] = [1, 2, 3, 4, 5, 6].map((type) => used.get(type))
  return [asC30({ binder, total, grade }), total, admixture, sand, stone, binder, ash, powder, cement, grade]
}

/** Draws a bar for each company at each of the ten labels. */
export function perVolumeDrawing(kind: PerVolumeKind) {
  return ({ companies, response }: { companies: readonly GroupTenant[]; response: TenantPerVolume[] }): Drawing => {
    const series = response.map((company) => ({
      name: tenantName(company.tenantId, companies),
      type: 'bar' as const,
      data: perVolumeValues(company, kind),
      formatValue: (value: number, label?: string) => value.toFixed(2) + (label === AVERAGE_GRADE ? '' : kind.unit),
    }))
    return withLeader(
      seriesDrawing({ labels: kind.labels, horizontal: true, comparesCompanies: true, series }),
      kind.labels[0] ?? '',
      series.map(({ name, data, formatValue }) => ({ name, value: data[0], formatValue })),
    )
  }
}
