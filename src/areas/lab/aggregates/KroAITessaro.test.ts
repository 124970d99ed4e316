import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useLabStore } from '@/store/modules/lab'
import { RequestError } from '@/store/requests/requestError'
import { useTestStore } from '@/testing/testStore'
import KroAITessaro from './KroAITessaro.vue'
import KroCompTakePhoto from './KroCompTakePhoto.vue'

useTestStore()

it('sends the results again with the summary if only those of an earlier picture have been stored', async () => {
  const lab = useLabStore()
  vi.spyOn(lab, 'fetchScreenInfo').mockResolvedValue([])
  vi.spyOn(lab, 'fetchCreateLearingPicBatch').mockResolvedValue({ data: { batchId: 'b1', sort: 1 } } as never)
  const recognize = vi.spyOn(lab, 'learingPicGravelSizeChart')
  let finishFirstUpdate: () => void = () => undefined
  const update = vi
    .spyOn(lab, 'updateLearingPicBatch')
    .mockReturnValueOnce(new Promise((resolve) => (finishFirstUpdate = resolve)))
    .mockRejectedValueOnce(new RequestError('busy', 'lab:'))
    .mockResolvedValue()

  const page = mount(KroAITessaro, { shallow: true })
  const takePicture = async (id: string) => {
    recognize.mockResolvedValueOnce({ id, picture: `${id}.jpg`, data: {} })
    await page.getComponent(KroCompTakePhoto).props('onAITessaro')('', () => undefined, new AbortController().signal)
  }
  await takePicture('p1')
  await takePicture('p2')
  finishFirstUpdate()
  await flushPromises()
  expect(update).toHaveBeenCalledTimes(2)

  useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
  expect(update).toHaveBeenCalledTimes(3)
  page.unmount()
})
