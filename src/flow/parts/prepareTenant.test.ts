import { expect, it, onTestFinished, vi } from 'vitest'
import { BuildInfo } from '@/config/editions'
import { useAppStore } from '@/store/modules/app'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { showAlert } from '@/ui/alert'
import { LocalStore } from '@/util/localStore'
import { prepareTenant } from './prepareTenant'

vi.mock('@/ui/alert')
useTestStore()

const BUILT_IN = 'https://bundles.example/this-build'
const OTHER_EDITION = 'BOSSAPP_LOGIN_NEW'
const ELSEWHERE = '不能访问甲站，请前往合适域名'
const MISCONFIGURED = '不能访问甲站，租户信息配置异常'

it.each([
  ['browser', 'APP_LOGIN_NEW,BOSSAPP_LOGIN_NEW', '', 'ready', undefined],
  ['browser', OTHER_EDITION, 'https://bundles.example/plant', 'refused', ELSEWHERE],
  ['Android', OTHER_EDITION, '', 'refused', ELSEWHERE],
  ['Android', OTHER_EDITION, BUILT_IN, 'refused', MISCONFIGURED],
  ['Android', OTHER_EDITION, 'http://bundles.example/plant', 'refused', MISCONFIGURED],
  ['Android', OTHER_EDITION, 'https://bundles.example/plant', 'restarting', undefined],
  ['Android', OTHER_EDITION, 'https://bundles.example/none', 'refused', '暂时不能访问甲站，请稍后再试'],
] as const)(
  'on the platform %s, preparing a plant for the editions %s with the update address "%s" returns "%s"',
  async (platform, codes, updateUrl, outcome, message) => {
    const builtIn = BuildInfo.CHCP_CONTENT_URL
    Object.assign(BuildInfo, { CHCP_CONTENT_URL: BUILT_IN })
    onTestFinished(() => void Object.assign(BuildInfo, { CHCP_CONTENT_URL: builtIn }))
    vi.mocked(showAlert).mockClear()
    usePhone({ bundle: updateUrl.endsWith('none') ? 'none' : 'new' })
    useAppStore().setPlatform(platform)
    LocalStore.set('tid', 'before')

    const plant = { tid: 'a', name: '甲站', appAccessablePlatform: codes, updateUrl }
    expect(await prepareTenant(plant)).toBe(outcome)
    expect(vi.mocked(showAlert).mock.lastCall?.[0].message).toBe(message)
    // The new plant is saved for the next start only if the app is installing the plant's own screens.
    expect(LocalStore.get('tid')).toBe(outcome === 'restarting' ? 'a' : 'before')
  },
)
