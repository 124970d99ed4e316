import { beforeEach, expect, it } from 'vitest'
import { reactive } from 'vue'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import { emptyGuideForm } from './guideForm'
import { useStages } from './useStages'

useTestStore()
let form = reactive(emptyGuideForm())
let list = useStages(form)
const parts = () => list.stages.value.map(({ constructionSite }) => constructionSite)
const getMessage = () => useAppStore().getSnackBar.text

/** Starts with three stages, of which the last is selected. */
beforeEach(() => {
  form = reactive(emptyGuideForm())
  list = useStages(form)
  Object.assign(form, { constructionSite: '底板', stageAmount: 60, strengthNo: 'C30', slump: 160 })
  list.add()
  Object.assign(form, { constructionSite: '墙柱', stageAmount: 80, strengthNo: 'C40', slump: 180 })
  list.add()
  form.constructionSite = '顶板'
})

it('copies another stage without its part and volume', () => {
  list.add(0)
  expect(form).toMatchObject({ constructionSite: '', stageAmount: null, strengthNo: 'C30', slump: 160 })
  expect(parts()).toEqual(['底板', '墙柱', '顶板', ''])

  list.show(1)
  expect(form).toMatchObject({ constructionSite: '墙柱', stageAmount: 80, strengthNo: 'C40' })
})

it.each([
  { index: 0, current: 0, remaining: ['墙柱', '顶板'], selected: '墙柱' },
  { index: 1, current: 2, remaining: ['底板', '顶板'], selected: '顶板' },
  { index: 2, current: 2, remaining: ['底板', '墙柱'], selected: '墙柱' },
  { index: 2, current: 0, remaining: ['底板', '墙柱'], selected: '底板' },
])('removes stage $index while stage $current is selected', ({ index, current, remaining, selected }) => {
  list.show(current)
  list.remove(index)
  expect([parts(), form.constructionSite]).toEqual([remaining, selected])
})

it('keeps the current input when another stage is removed, and never removes the only stage', () => {
  form.stageAmount = 45
  list.remove(0)
  expect(form.stageAmount).toBe(45)
  list.removeOthers()
  list.remove(0)
  expect([parts(), getMessage()]).toEqual([['顶板'], '当前只有一个阶段, 无法删除'])
})

it('rejects a stage only if another one has the same part and strength', () => {
  Object.assign(form, { constructionSite: '底板', strengthNo: 'C40' })
  expect(list.requireNewPart()).toBe(true)
  form.strengthNo = 'C30'
  expect([list.requireNewPart(), form.constructionSite, getMessage()]).toEqual([
    false,
    '',
    '当前部位已存在, 不能重复创建',
  ])
})

it('allows up to five stages', () => {
  list.add()
  expect(list.canAddStage()).toBe(true)
  list.add()
  expect([list.canAddStage(), getMessage()]).toEqual([false, '该阶段的订单创建失败, 订单总数不能超过5'])
})
