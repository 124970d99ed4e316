import { expect, it } from 'vitest'
import { getJobFields, detailLabels, toDetailJson, vehicleNoMatch, type JoinDetail } from './joinDetail'

const empty = Object.fromEntries(Object.keys(detailLabels).map((field) => [field, ''])) as unknown as JoinDetail

it.each([
  ['rmcmanufacturersinfo', '调度员', { carNo: '12' }, '{}'],
  ['rmcmanufacturersinfo', '搅拌车司机', { defaultLoad: '12' }, '{"vehicleType":"scsp_mixer","defaultLoad":"12"}'],
  [
    'rmcmanufacturersinfo',
    '泵工',
    { carPlateNumber: '浙A12345', carNo: '12', vehicleType: 'scsp_fixed_pump', pumpArm: '52' },
    '{"carPlateNumber":"浙A12345","vehicleType":"scsp_fixed_pump"}',
  ],
  ['rentalinfo', '搅拌车司机', {}, '{"rentalCompanyName":"","vehicleType":"scsp_mixer"}'],
  ['customerinfo', '其他', { project: '一号楼' }, '{}'],
  ['customerinfo', '施工员', { salesman: '王' }, '{"salesman":"王"}'],
  [
    'materialinfo',
    '材料车司机',
    { vehicleType: 'scsp_dump', carPlateNumber: '浙A12345' },
    '{"carPlateNumber":"浙A12345","vehicleType":"scsp_dump"}',
  ],
] as const)('%s, job %s: with the input %o, sends only the fields of the job', (party, job, typed, sent) => {
  expect(toDetailJson(party, job, { ...empty, ...typed })).toBe(sent)
})

it('asks pump operators for the arm length or the type of the pump, depending on the vehicle', () => {
  const lastField = (vehicleType: string) => getJobFields('rentalinfo', '泵工', { ...empty, vehicleType }).at(-1)
  expect(['', 'scsp_portable_pump', 'scsp_fixed_pump'].map(lastField)).toEqual([
    'carPlateNumber',
    'pumpArm',
    'pumpType',
  ])
})

it('accepts the five formats of number plates, and rejects other texts', () => {
  const valid = ['浙A12345', 'ABC1D2345', '浙A1234挂', 'AB12345', '0812345']
  const invalid = ['', '浙A1234', '浙a12345', '浙A123456', ' 浙A12345']
  expect(valid.filter(vehicleNoMatch)).toEqual([])
  expect(invalid.filter((plate) => !vehicleNoMatch(plate))).toEqual([])
})
