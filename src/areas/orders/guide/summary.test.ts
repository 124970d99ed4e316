import { expect, it } from 'vitest'
import { emptyGuideForm } from './guideForm'
import { guideSummary } from './summary'

const label = (text: string) => ({ label: text })
const texts = {
  fields: {
    bookDate: label('开盘日期'),
    bookTime: label('开盘时段'),
    stageAmount: label('供货方量'),
    targetVolume: label('供货速度'),
  },
  projectName: '湖滨花园二期',
  pourWay: '泵送',
  featuresOf: () => '无',
}

it('lists the selected pumps of a pumped pour with their sizes, and shows a heading for each order', () => {
  const pumps = { truckMountedPumpCount: 2, scTruckMountedPumpCount: 1 }
  const form = { ...emptyGuideForm(), pourWay: 'ptpw_pumping', ...pumps }
  const [shared, ...orders] = guideSummary(form, [form, form], texts)
  expect(shared?.title).toBeUndefined()
  expect(shared?.values).toMatchObject({ 汽车泵: '2台', 自备汽车泵: '1台', 泵车臂长: '0米', 施工点数: 3 })
  expect(Object.keys(shared?.values ?? {})).not.toContain('泵送高度/泵送长度')
  expect(orders.map(({ title }) => title)).toEqual(['第1个订单/共2个订单', '第2个订单/共2个订单'])
})

it('shows a single heading for a pour without pumps, which has only one order', () => {
  // The user has entered a pump before selecting another pouring method.
  const form = { ...emptyGuideForm(), pourWay: 'ptpw_tower_crane', fixedPumpCount: 1, points: 4 }
  const [shared, order] = guideSummary(form, [form], { ...texts, pourWay: '塔吊' })
  expect([shared?.title, order?.title]).toEqual(['第1个订单/共1个订单', undefined])
  expect(shared?.values).toEqual({
    工程名称: '湖滨花园二期',
    开盘日期: expect.any(String),
    开盘时段: '',
    浇筑方式: '塔吊',
    施工点数: 4,
  })
})
