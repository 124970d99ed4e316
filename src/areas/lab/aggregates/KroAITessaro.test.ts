import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useLabStore } from '@/store/modules/lab'
import type { GravelSizeInfo } from '@/store/records/aggregate'
import { RequestError } from '@/store/requests/requestError'
import { useTestStore } from '@/testing/testStore'
import KroAITessaro from './KroAITessaro.vue'
import KroCompTakePhoto from './KroCompTakePhoto.vue'

useTestStore()

/** Opens the page. `takePicture` resolves when the page has finished processing the picture. */
function openPage() {
  const lab = useLabStore()
  vi.spyOn(lab, 'fetchScreenInfo').mockResolvedValue([])
  vi.spyOn(lab, 'fetchCreateLearingPicBatch').mockResolvedValue({ data: { batchId: 'b1', sort: 1 } } as never)
  const recognize = vi.spyOn(lab, 'learingPicGravelSizeChart')
  const update = vi.spyOn(lab, 'updateLearingPicBatch').mockResolvedValue()
  const page = mount(KroAITessaro, { shallow: true, global: { stubs: { PictureCard: false } } })
  onTestFinished(() => page.unmount())
  const takePicture = (id: string, totalQty = 0) => {
    recognize.mockResolvedValueOnce(resultsOf(id, totalQty))
    return page.getComponent(KroCompTakePhoto).props('onAITessaro')('', () => undefined, new AbortController().signal)
  }
  return { lab, page, update, takePicture }
}

const resultsOf = (id: string, totalQty: number) =>
  ({ id, picture: `${id}.jpg`, data: { aggregateResultAll: { totalQty } } }) as GravelSizeInfo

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
