import type { HomeTile } from '@/config/roles/homeTiles'
import type { RouteName } from '@/config/routeNames'
import type { ProduceSplit } from '@/store/records/boss'
import { sumOf, type TimeLimit } from './splitProduction'

/** Sample data that visitors see instead of a company's own. */
export const SAMPLES: Readonly<Record<TimeLimit, ProduceSplit>> = {
  today: split(
    [62, 48, 36, 28, 34, 56, 98, 164, 212, 246, 238, 196, 142, 188, 232, 254, 241, 208, 172, 148, 126, 108, 92, 74],
    [24, 18, 14, 12, 16, 22, 42, 68, 86, 94, 88, 72, 54, 66, 84, 92, 86, 74, 62, 54, 46, 38, 32, 28],
  ),
  yesterday: split(
    [0, 0, 0, 0, 0, 34, 112, 186, 234, 268, 252, 204, 148, 192, 246, 272, 258, 214, 166, 124, 86, 42, 0, 0],
    [0, 0, 0, 0, 0, 0, 38, 72, 94, 108, 96, 74, 52, 68, 92, 104, 98, 76, 58, 44, 28, 16, 0, 0],
  ),
  tenDays: split(
    [1860, 2140, 1980, 2260, 2380, 1740, 2050, 2210, 2470, 2320],
    [1120, 1240, 1080, 1310, 1360, 1010, 1180, 1270, 1420, 1350],
  ),
  thisYear: split([48200, 31600, 56800, 61400, 63900], [21300, 14200, 24600, 26800, 27500]),
  lastYear: split(
    [46100, 28400, 52700, 57300, 59800, 60400, 58900, 61200, 63500, 64800, 62100, 55600],
    [20400, 12900, 23100, 25200, 26300, 26900, 25800, 27100, 28000, 28600, 27400, 24500],
  ),
}

export const SAMPLE_TOTALS: readonly (readonly [title: string, value: number])[] = [
  ['今日生产方量', totalOf(SAMPLES.today)],
  ['本月生产方量', 91400],
  ['全年生产方量', totalOf(SAMPLES.thisYear)],
  ['本年待交付(方)', 268500],
  ['全年销售(万元)', 17306.5],
  ['全年回款(万元)', 12844.2],
]

export const SAMPLE_TILES: readonly HomeTile[] = [
  tile('salesAnalysis', '销售分析', 'salesanalysis'),
  tile('productAnalysis', '生产分析', 'productanalysis'),
  tile('qualityAnalysis', '质量分析', 'qualityanalysis'),
  tile('purchaseAnalysis', '采购分析', 'purchaseanalysis'),
  tile('riskAnalysis', '风控分析', 'riskanalysis'),
  tile('profitAnalysis', '盈利分析', 'profitanalysis'),
  tile('marketAnalysis', '行情分析', 'marketanalysis'),
  tile('humanResourcesAnalysis', '人力资源', 'humanresourcesanalysis'),
]

function tile(id: string, title: string, route: RouteName): HomeTile {
  return { id, title, icon: `imgs/svg/icon_boss_${route}.svg`, click: { params: route } }
}

function split(pump: number[], unPump: number[]): ProduceSplit {
  return { pump: pump.map((value) => ({ value })), unPump: unPump.map((value) => ({ value })) }
}

function totalOf({ pump = [], unPump = [] }: ProduceSplit): number {
  return sumOf([...pump, ...unPump])
}
