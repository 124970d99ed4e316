import type { Point } from '@/util/coordinates'
import type { MapPlace } from '../types'

/** The lowest zoom level at which a name is shown: 6 for cities, 9 for districts, 11 for towns. */
type Rank = 6 | 9 | 11

interface NamedPlace extends MapPlace {
  rank: Rank
}

/** The places that the local map knows by name. */
export const REGION_PLACES: readonly NamedPlace[] = [
  ...named(6, '', {
    上海: [121.474, 31.23],
    杭州: [120.155, 30.274],
    宁波: [121.55, 29.875],
    绍兴: [120.58, 30.03],
    嘉兴: [120.755, 30.746],
    湖州: [120.087, 30.894],
    金华: [119.647, 29.079],
  }),
  ...named(9, '浙江省', {
    西湖区: [120.13, 30.259],
    上城区: [120.197, 30.226],
    拱墅区: [120.142, 30.319],
    滨江区: [120.212, 30.208],
    萧山区: [120.264, 30.184],
    余杭区: [119.978, 30.274],
    临平区: [120.299, 30.419],
    钱塘区: [120.494, 30.323],
    富阳区: [119.96, 30.049],
    临安区: [119.725, 30.234],
    柯桥区: [120.495, 30.082],
    诸暨: [120.246, 29.709],
    桐庐: [119.691, 29.793],
    德清: [119.977, 30.543],
    海宁: [120.681, 30.511],
    桐乡: [120.565, 30.63],
  }),
  ...named(11, '杭州市', {
    闻堰: [120.187, 30.128],
    湘湖: [120.22, 30.15],
    临浦: [120.252, 30.049],
    瓜沥: [120.458, 30.173],
    衙前: [120.359, 30.17],
    下沙: [120.345, 30.31],
    三墩: [120.085, 30.327],
    转塘: [120.075, 30.158],
    九堡: [120.271, 30.31],
  }),
]

function named(rank: Rank, address: string, places: Record<string, Point>): NamedPlace[] {
  return Object.entries(places).map(([name, position]) => ({ name, address: address + name, position, rank }))
}
