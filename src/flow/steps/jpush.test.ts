import { beforeEach, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { AppBus } from '@/store/appBus'
import { useLoginStore } from '@/store/modules/login'
import { recordSpeech, usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { registerEvents, startFuncList } from '../engine'
import { EventNames } from '../eventNames'
import { FlowTable } from '../flowTable'
import { StepRegistry } from '../stepRegistry'

useTestStore()
const server = useLocalServer()
let userID: string

beforeEach(async () => {
  registerEvents(StepRegistry)
  userID = (await signInAs('driver', server)).id
})

/** Runs only the steps of the sign-in that set up the navigation and push messages. */
function setUpPush() {
  const names: string[] = [
    EventNames.eCreateBottomsByRoles,
    EventNames.eInitJPush,
    EventNames.eSetJPushAlias,
    EventNames.eSetJPushTags,
    EventNames.eSetRecieveNotificationInAndroidCallback,
    EventNames.eSetRecieveMessageInAndroidCallback,
  ]
  return startFuncList(
    {},
    FlowTable.common.initAfterLogin.filter((name) => names.includes(name)),
  )
}

it.each(['Android', 'iOS'] as const)(
  'registers the user for push messages on %s until they sign out',
  async (platform) => {
    const phone = usePhone({ platform })
    const spokenTexts = recordSpeech()
    useLoginStore().setLoginSuccess({ value: { token: AppBus.vm.getUserToken() ?? '', expire: '', accountOID: 'A7' } })
    LocalStore.set('tinodeID', 'usr9')
    await setUpPush()
    await vi.waitFor(() => expect(phone.state).toMatchObject({ alias: userID, tags: ['A7', 'usr9'] }))

    phone.pushMessage({ message: '请到3号线装料', extras: { type: 'text_voice' } })
    phone.pushMessage({ message: '只更新' })
    expect(spokenTexts).toEqual(['请到3号线装料'])
    await vi.waitFor(() =>
      expect(server.requests().filter(({ path }) => path.includes('user-message'))).toHaveLength(2),
    )

    await startFuncList({}, FlowTable.common.logout)
    await vi.waitFor(() => expect(phone.state).toMatchObject({ alias: '', tags: [] }))
    server.requests().length = 0
    phone.pushMessage({ message: '请到3号线装料', extras: { type: 'text_voice' } })
    expect(spokenTexts).toHaveLength(1)
    expect(server.requests()).toEqual([])
  },
)

it('removes the registration when the server rejects the session, and registers the next user without the old tags', async () => {
  const phone = usePhone({ badge: 3 })
  LocalStore.set('tinodeID', 'usr9')
  await setUpPush()
  await vi.waitFor(() => expect(phone.state.tags).toEqual(['usr9']))
  server.world.sessions.clear()
  await expect(AppBus.vm.fetchRmcmanufacturer()).rejects.toThrow()
  await vi.waitFor(() => expect(phone.state).toMatchObject({ alias: '', tags: [], badge: 0 }))

  const { id } = await signInAs('customer', server)
  await setUpPush()
  await vi.waitFor(() => expect(phone.state).toMatchObject({ alias: id, tags: [] }))
})

it('does not delay the sign-in if the push service fails, and retries a failed call a few times', async () => {
  vi.useFakeTimers()
  const phone = usePhone()
  phone.fail('push.setAlias')
  expect(await setUpPush()).toEqual({})
  await vi.advanceTimersByTimeAsync(600_000)
  expect(phone.calls.filter(({ method }) => method === 'push.setAlias')).toHaveLength(3)
  vi.useRealTimers()
})
