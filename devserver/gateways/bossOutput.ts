import { bossFigures, type Asked } from './bossFigures'

/** What was sold, made and tested. */
export const bossOutput = bossFigures({
  BOSS_CONTRACT_QTY: years('contracts', 0.0005),
  BOSS_CONTRACT_AMOUNT: years('contract amount', 0.045),
  BOSS_CONTRACT_NUMBER: years('contract volume', 0.0001),
  BOSS_CONTRACT_NEED_PROVIDE: years('volume to come', 0.00004),
  BOSS_CONTRACT_AVG_DISTANCE: years('distance', 0.0002),
  BOSS_CONTRACT_TYPE_PROPORTION: ({ shares }) =>
    shares(['商住', '地铁', '商业', '道路', '厂房', '其它'], 'contracts', 0.0005, 'thisYear'),
})

function years(figure: string, perVolume: number) {
  return ({ course }: Asked) => ({
    thisYear: course(figure, perVolume, 'thisYear'),
    lastYear: course(figure, perVolume, 'lastYear'),
  })
}
