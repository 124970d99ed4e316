import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Order } from '@/store/records/order'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import KroCompPumpInfo from './KroCompPumpInfo.vue'

const opened = useTestStore()

const zhang = { pumpmanUser: { name: '张三', mobileNo: '13800000001' } }
const li = { pumpmanUser: { name: '李四', mobileNo: '13800000002' } }
const order: Pick<Order, 'prdTaskPump' | 'prdTaskPumpDetail'> = {
  prdTaskPump: [{ type: 'ptpt_car', quantity: 3 }],
  prdTaskPumpDetail: [
    { sid: '1', type: 'ptpt_fixed' },
    { sid: '2', type: 'ptpt_car', pumpCar: { sid: 'a', code: 'B01' }, prdPumpTask: { sid: 't' } },
    {
      sid: '3',
      type: 'ptpt_car',
      pumpCar: { sid: 'b', code: 'B02' },
      prdPumpTask: { sid: 't', prdPumpTaskPumpman: [zhang, li] },
    },
  ],
}

it('shows all pumps of an order, or only those that serve a given waybill', async () => {
  const carousel = mount(KroCompPumpInfo, { props: { orderInfo: order } })
  const slides = () => carousel.findAll('.van-swipe-item').map((slide) => slide.text().replace(/\s+/g, ' '))
  expect(slides()).toEqual(['固定泵泵送任务未分配', '泵车B01汽车泵泵工', '泵车B02汽车泵泵工张三;李四;'])
  expect(carousel.find('.plain').exists()).toBe(true)

  await carousel.setProps({ waybillInfo: { pumpInfo: '' } })
  expect(slides()).toHaveLength(3)
  await carousel.setProps({ waybillInfo: { pumpInfo: 'B02;B03' } })
  expect(slides()).toEqual(['泵车B02汽车泵泵工张三;李四;'])
  // The waybill still names a pump that was replaced in the order.
  await carousel.setProps({ waybillInfo: { pumpInfo: 'replaced' } })
  expect(carousel.find('*').exists()).toBe(false)
  await carousel.setProps({ waybillInfo: { pumpInfo: 'B02' } })

  await carousel.get('[aria-label=泵车位置]').trigger('click')
  expect(opened).toEqual(['mappump'])
})

it('offers to call only pumpmen with a phone number', async () => {
  const calls = async (...pumpmen: object[]) => {
    const detail = { ...order.prdTaskPumpDetail?.[2], prdPumpTask: { sid: 't', prdPumpTaskPumpman: pumpmen } }
    const orderInfo = { prdTaskPumpDetail: [detail] } as typeof order
    const carousel = mount(KroCompPumpInfo, { props: { orderInfo } })
    await carousel.get('[aria-label=联系泵工]').trigger('click')
    const links = [...document.querySelectorAll('a')].map((link) => [
      link.getAttribute('href'),
      link.textContent.trim(),
    ])
    carousel.unmount()
    return links
  }
  expect(await calls(zhang, li)).toEqual([
    ['tel:13800000001', '张三(泵工) 13800000001'],
    ['tel:13800000002', '李四(泵工) 13800000002'],
  ])
  expect(await calls({ pumpmanUser: { name: '王五' } })).toEqual([])
  expect(useAppStore().snackbar.text).toBe('没有可拨打的联系人')
})
