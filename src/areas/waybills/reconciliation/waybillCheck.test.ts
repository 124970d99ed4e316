import { expect, it } from 'vitest'
import type { Waybill } from '@/store/records/waybill'
import { findingOf, saveFinding, restoreFinding } from './waybillCheck'

it.each([
  [null, 'ptdccs_normal', 8],
  [8, 'ptdccs_normal', 8],
  [0, 'ptdccs_abnormal', 0],
])(
  'reconciling a signed volume of 8 with the entered volume %s results in %s',
  (signVolume, checkState, actualSignVolume) => {
    const finding = findingOf({ signVolume: 8 } as Waybill, { signVolume, reason: '' })
    expect(finding).toEqual({ checkState, actualSignVolume, reason: '' })
    saveFinding('load', finding)
    expect(restoreFinding('load')).toEqual(finding)
  },
)
