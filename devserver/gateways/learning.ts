import type { GravelSizeInfo } from '@/store/records/aggregate'
import { recordOf } from '../query'
import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { analysisOf, sievesOf } from '../world/logic/samples'
import { createRecognition, standards, gravelPicture, type Sample } from '../world/seed/samples'
import { getPlantRecords } from './plantRecords'

/** The service that recognises the stones in pictures of aggregate samples. */
export const learning: Route[] = [
  route('GET', 'LEARING_PIC/screen', () => ({ data: standards })),
  route('POST', 'LEARING_PIC/batch', ({ world, session, user }) => {
    const sort = Math.max(0, ...world.samples.rows.map((sample) => sample.sort)) + 1
    const { batchId } = world.samples.add({
      batchId: world.samples.newID(),
      tid: session.tid,
      sort,
      creatorName: user.name,
      createTime: world.clock.now().toISOString(),
      picture: null,
      data: null,
      records: [],
    })
    return { data: { batchId, sort } }
  }),
  route('GET', 'LEARING_PIC/batch', (call) => {
    const { stoneType, timeStart, timeEnd, showEffective, offset, limit } = call.query
    const samples = getPlantRecords(call, call.world.samples)
      .filter(
        ({ data, createTime, records }) =>
          (!stoneType || data?.stoneType === stoneType) &&
          (!timeStart || Date.parse(createTime) >= Date.parse(text(timeStart))) &&
          (!timeEnd || Date.parse(createTime) <= Date.parse(text(timeEnd))) &&
          (String(showEffective) !== 'true' || records.length > 0),
      )
      .reverse()
      .map(({ records, ...sample }) => ({
        ...sample,
        pictureThumb: sample.picture,
        data: sample.data && { ...sample.data, totalQty: records.reduce((sum, { totalCount }) => sum + totalCount, 0) },
      }))
    const from = Number(offset) || 0
    return { data: samples.slice(from, from + (Number(limit) || samples.length)), total: samples.length }
  }),
  route('GET', 'LEARING_PIC/batch/:id', (call) => {
    const sample = sampleOf(call)
    const { sort, createTime, creatorName, data, records } = sample
    return {
      data: records,
      statisticData: data,
      sampleInfo: { batchSort: sort, sampleName: data?.sampleName ?? '', createTime, creatorName },
      ...(records.length && { screenData: analysisOf(sample) }),
    }
  }),
  route('PUT', 'LEARING_PIC/batch/:id', (call) => {
    const sample = sampleOf(call)
    const { picture, data } = call.body
    Object.assign(sample, { picture, data: { ...sample.data, ...recordOf(data) } })
    return {}
  }),
  route('POST', 'LEARING_PIC/chart', (call) => {
    const sample = sampleOf(call, call.body.batchId)
    const { file } = call.body
    // The space at the end is part of the message.
    if (!(file instanceof Blob)) throw new GatewayError('analysis picture failed ')
    // The file size selects the result, so that different pictures get different ones.
    const record = createRecognition(`${sample.batchId}-${call.world.samples.newID()}`, file.size)
    sample.records.unshift(record)
    return toGravelSizeInfo(sample, record)
  }),
  route('DELETE', 'LEARING_PIC/record/:id', (call) => {
    const { id } = call.params
    const sample = getPlantRecords(call, call.world.samples).find(({ records }) =>
      records.some((record) => record.id === id),
    )
    const record = sample?.records.find((one) => one.id === id)
    if (!sample || !record) throw new GatewayError('not found')
    sample.records = sample.records.filter((one) => one !== record)
    return toGravelSizeInfo(sample, record)
  }),
  route('POST', 'LEARING_PIC_CLASSIFY', () => ({
    data: { len: 12.5, filePath: gravelPicture, filePathThumb: gravelPicture },
  })),
  route('POST', 'LEARING_PIC_CLASSIFICATION', () => ({ result: { name: '碎石', score: 0.93 } })),
]

function sampleOf(call: SignedInCall, id: unknown = call.params.id): Sample {
  const sample = getPlantRecords(call, call.world.samples).find(({ batchId }) => batchId === id)
  if (!sample) throw new GatewayError('not found')
  return sample
}

function toGravelSizeInfo(sample: Sample, record: Sample['records'][number]): GravelSizeInfo {
  const { id, picture, pictureThumb, data } = record
  const analysis = analysisOf(sample)
  const screenResultAll = sievesOf(analysis)
  return { id, picture, pictureThumb, data: { ...analysis, stoneGradation: data.stoneGradation, screenResultAll } }
}
