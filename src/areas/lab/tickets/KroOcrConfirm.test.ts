import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { currentParams } from '@/app/routeParams'
import { useAppStore } from '@/store/modules/app'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroOcrConfirm from './KroOcrConfirm.vue'

vi.mock('@/ui/alert')
useTestStore()
const server = useLocalServer()

it('tells drivers who leave while the phone is determining its position that the receipt was not submitted', async () => {
  await signInAs('materialDriver', server)
  server.fail({ path: '/base/api/v1/car-last-gnss-info', message: 'GPS data not found' })
  const phone = usePhone()
  vi.spyOn(phone.position, 'current').mockImplementation(() => {
    leaveScreen()
    return Promise.reject(new Error('timeout'))
  })
  const lists = {
    supplierList: [{ sid: 's', name: '云石建材' }],
    carList: [{ sid: 'c', plateNumber: '湘A12345' }],
    transportationList: [{ sid: 't', name: '湘湖运输' }],
    materialList: [{ sid: 'm', name: '中砂' }],
  }
  currentParams.value = { data: { ...lists, customer: '湘湖', netWeight: 18_000 }, img: 'AAAA' }
  onTestFinished(() => void (currentParams.value = {}))

  mount(KroOcrConfirm, { shallow: true })
  const submission = Promise.resolve(useAppStore().getBottomBtn[0]?.func?.(undefined))
  await expect(submission).rejects.toThrow(Abandoned)
  expect(askUser).not.toHaveBeenCalled()
  expect(useAppStore().getSnackBar.text).toBe('您离开时货单还在核对，没有提交')
})
