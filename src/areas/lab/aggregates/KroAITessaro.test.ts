import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useLabStore } from '@/store/modules/lab'
import type { GravelSizeInfo } from '@/store/records/aggregate'
import { trackChange } from '@/store/requests/inFlight'
import { RequestError } from '@/store/requests/requestError'
import { useTestStore } from '@/testing/testStore'
import KroAITessaro from './KroAITessaro.vue'
import KroCompTakePhoto from './KroCompTakePhoto.vue'

useTestStore()

/** Opens the page. `takePicture` resolves when the page has finished processing the picture. */
function openPage() {
  const lab = useLabStore()
  vi.spyOn(lab, 'fetchScreenInfo').mockResolvedValue([])
  const createBatch = vi.spyOn(lab, 'fetchCreateLearingPicBatch').mockResolvedValue(batchOf('b1'))
  const recognize = vi.spyOn(lab, 'learingPicGravelSizeChart')
  const update = vi.spyOn(lab, 'updateLearingPicBatch').mockResolvedValue()
  const stubs = { PictureCard: false, SampleReport: false, DataTable: false, WideTable: false, NumberCell: false }
  const page = mount(KroAITessaro, { shallow: true, global: { stubs } })
  onTestFinished(() => page.unmount())
  const takePicture = (id: string, totalQty = 0, signal = new AbortController().signal) => {
    recognize.mockResolvedValueOnce(resultsOf(id, totalQty))
    return page.getComponent(KroCompTakePhoto).props('onAITessaro')('', () => undefined, signal)
  }
  const tap = (title: string) =>
    page
      .findAll('button')
      .find((button) => button.text() === title)
      ?.trigger('click')
  return { lab, page, createBatch, update, takePicture, tap }
}

const batchOf = (batchId: string) => ({ data: { batchId, sort: 1 } }) as never
const resultsOf = (id: string, totalQty: number) => {
  const sieve = { gradQuality: totalQty * 1000, rateStr: `${totalQty}%` }
  const screenResultAll = [
    { pore: '2.36', ...sieve },
    { pore: '4.75', ...sieve },
  ]
  return { id, picture: `${id}.jpg`, data: { aggregateResultAll: { totalQty }, screenResultAll } } as GravelSizeInfo
}

it('sends the results again with the summary if only those of an earlier picture have been stored', async () => {
  const { update, takePicture } = openPage()
  let finishFirstUpdate: () => void = () => undefined
  update
    .mockReturnValueOnce(new Promise((resolve) => (finishFirstUpdate = resolve)))
    .mockRejectedValueOnce(new RequestError('busy', 'lab:'))

  await takePicture('p1')
  await takePicture('p2')
  finishFirstUpdate()
  await flushPromises()
  expect(update).toHaveBeenCalledTimes(2)

  useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
  expect(update).toHaveBeenCalledTimes(3)
})

it('keeps the totals of a new picture if the deletion of another one takes longer', async () => {
  const { lab, page, update, takePicture } = openPage()
  await takePicture('p1', 10)
  await takePicture('p2', 20)
  let finishDeletion: (remaining: GravelSizeInfo) => void = () => undefined
  vi.spyOn(lab, 'deleteLearingPicRecord').mockReturnValue(new Promise((resolve) => (finishDeletion = resolve)))
  await page.get('[aria-label=删除]').trigger('click')
  const isProcessed = takePicture('p3', 30)
  await flushPromises()
  finishDeletion(resultsOf('p1', 10))
  await isProcessed
  await flushPromises()
  expect(update.mock.lastCall?.[0].data?.data.totalQty).toBe(30)
})

it('keeps the batch of a new picture if the response to an earlier, cancelled one arrives late', async () => {
  const { createBatch, update, takePicture } = openPage()
  let finishFirstBatch: (batch: never) => void = () => undefined
  createBatch.mockReturnValueOnce(new Promise((resolve) => (finishFirstBatch = resolve)))
  createBatch.mockResolvedValueOnce(batchOf('b2'))
  const firstPicture = new AbortController()
  const isCancelled = takePicture('p1', 10, firstPicture.signal)
  await flushPromises()
  firstPicture.abort()
  await takePicture('p2')
  finishFirstBatch(batchOf('b1'))
  await isCancelled
  await takePicture('p3')
  expect(update.mock.lastCall?.[0].id).toBe('b2')
})

it('keeps only the masses that the user has weighed if a new picture is added while they are being saved', async () => {
  const { page, update, takePicture, tap } = openPage()
  await takePicture('p1', 10)
  useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
  await tap('手动编辑筛余量')
  await page.get('input').setValue('500')
  let finishSaving: () => void = () => undefined
  update.mockReturnValueOnce(new Promise((resolve) => (finishSaving = resolve)))
  await tap('确认并上传')
  await takePicture('p2', 20)
  finishSaving()
  await flushPromises()
  const getSieves = () => update.mock.lastCall?.[0].data?.data.screenResult
  const weighed = { pore: '4.75', screen: 500_000 }
  expect(getSieves()).toMatchObject([
    { ...weighed, screenRate: '96.15%', fitRate: '20%' },
    { pore: '2.36', screen: 20_000, screenRate: '100.00%', error: 80 },
  ])
  expect(page.text()).toContain('500.00')

  await takePicture('p3', 30)
  expect(getSieves()).toMatchObject([weighed, { pore: '2.36', screen: 30_000 }])
})

it('asks before it discards entered masses, even while the results of a picture are being saved', async () => {
  const { page, update, takePicture, tap } = openPage()
  let finishSaving: () => void = () => undefined
  update.mockImplementation((_, options) => {
    const change = new Promise<void>((resolve) => (finishSaving = resolve))
    trackChange(change, options)
    return change
  })
  await takePicture('p1', 10)
  onTestFinished(() => finishSaving())
  useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
  await tap('手动编辑筛余量')
  await page.get('input').setValue('500')
  await tap('取消')
  expect(page.get('input').element.value).toBe('500')
})
