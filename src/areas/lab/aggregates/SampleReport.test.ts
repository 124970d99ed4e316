import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLabStore } from '@/store/modules/lab'
import { useTestStore } from '@/testing/testStore'
import { resultsOf } from './sample'
import SampleReport from './SampleReport.vue'

useTestStore()

const resultsWith = (gradQuality: number) =>
  resultsOf({ id: '', picture: '', data: { screenResultAll: [{ pore: '4.75', gradQuality, rateStr: '100%' }] } })

it('keeps the sieves of a new picture if the response to masses entered before arrives late', async () => {
  let finishSaving: () => void = () => undefined
  vi.spyOn(useLabStore(), 'updateLearingPicBatch').mockReturnValue(new Promise((resolve) => (finishSaving = resolve)))
  const batchBody = { picture: null, data: {} } as never
  const report = mount(SampleReport, {
    props: { batchId: 'b1', batchBody, results: resultsWith(1000), limits: [], infoRows: [], name: '' },
    shallow: true,
  })
  const tap = (title: string) =>
    report
      .findAll('button')
      .find((button) => button.text() === title)
      ?.trigger('click')
  await tap('手动编辑筛余量')
  await tap('确认并上传')
  await report.setProps({ results: resultsWith(2000) })
  finishSaving()
  await flushPromises()
  expect(report.emitted('sievesSaved')).toBeUndefined()
  report.unmount()
})
