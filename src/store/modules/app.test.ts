import { beforeEach, describe, expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { useAppStore, type NavButton } from './app'
import { useLoginStore } from './login'

useTestStore()

beforeEach(() => {
  const data = { id: '1', name: '', mobileNo: '', rights: ['construction-login', 'construction-login.add-order'] }
  useLoginStore().setUserInfo({ value: { data } })
})

describe('button bars', () => {
  it('show only permitted buttons, and make the last one primary unless it is destructive', () => {
    const app = useAppStore()
    const buttons = [
      { title: '电话' },
      { title: '修改', rightName: '%group-login%.add-order' },
      { title: '异常反馈', rightName: 'construction-login.order-report' },
    ]
    app.setBottomBtn({ value: buttons })
    app.setMenuItems(buttons)
    expect(app.getBottomBtn).toMatchObject([
      { title: '电话', style: 'two', primary: false },
      { title: '修改', style: 'two', primary: true },
    ])
    expect(app.getMenuItems.map(({ title }) => title)).toEqual(['电话', '修改'])

    app.setBottomBtn({ value: [{ title: '电话' }, { title: '撤销审核' }] })
    expect(app.getBottomBtn[1]).toMatchObject({ primary: false, danger: true })
  })

  it('show "..." for more than 99 unread messages, only on the message button', () => {
    const app = useAppStore()
    const button = (name: string): NavButton => ({
      id: 1,
      name,
      icon: 'home',
      tips: 0,
      click: { params: 'homepage' },
      disabled: false,
    })
    app.setBottomNavButtons({ value: [button('首页'), button('消息')] })
    const tips = [99, 100].map((value) => {
      app.setMessageTips({ value })
      return app.getBottomNavButtons.map((entry) => entry.tips)
    })
    expect(tips).toEqual([
      [0, 99],
      [0, '...'],
    ])
  })
})

describe('recent reports', () => {
  it('are counted per record, and withdrawing one lowers the count', () => {
    const app = useAppStore()
    const withdraw = (msgType: string, taskID: string) => app.removeLastReport({ value: { msgType, taskID } })
    app.setLastReportForOrder({ value: { taskID: 'a', count: 2, content: '暂停' } })
    app.setLastReportForOrder({ value: { taskID: 'b', count: 1 } })
    app.setLastReportForOrder({ value: { taskID: 'a', time: 5 } })
    expect(app.getLastReportForOrder('a')).toMatchObject({ count: 2, content: '暂停', time: 5 })

    withdraw('report_apply_pause', 'a')
    expect(app.getLastReportForOrder('a')).toMatchObject({ count: 1 })
    withdraw('report_apply_pause', 'a')
    expect(app.getLastReportForOrder('a')).toEqual({})
    // The first entry of a list is always empty and belongs to no record.
    expect(JSON.parse(LocalStore.get('lastReportForOrder') ?? '')).toMatchObject([{ taskID: '' }, { taskID: 'b' }])

    withdraw('report_apply_pause', '')
    expect(app.getLastReportForOrder()).toHaveLength(2)
  })

  it('about a truck are cleared when a breakdown or repair report is withdrawn', () => {
    const app = useAppStore()
    for (const msgType of ['report_mixing_car_breakdown', 'report_mixing_car_maintenance_completed']) {
      app.setLastReportForCar({ value: { carID: 'c', count: 3 } })
      app.removeLastReport({ value: { msgType, carID: 'c' } })
      expect(app.getLastReportForCar('c')).toEqual({})
    }
  })
})
