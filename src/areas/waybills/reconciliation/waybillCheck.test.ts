import { expect, it } from 'vitest'
import type { Waybill } from '@/store/records/waybill'
import { getCheckResult, saveCheckResult, restoreCheckResult } from './waybillCheck'

it.each([
  [null, 'ptdccs_normal', 8],
  [8, 'ptdccs_normal', 8],
  [0, 'ptdccs_abnormal', 0],
])(
  'reconciling a signed volume of 8 with the entered volume %s results in %s',
  (signVolume, checkState, actualSignVolume) => {
    const result = getCheckResult({ signVolume: 8 } as Waybill, { signVolume, reason: '' })
    expect(result).toEqual({ checkState, actualSignVolume, reason: '' })
    saveCheckResult('load', result)
    expect(restoreCheckResult('load')).toEqual(result)
  },
)
