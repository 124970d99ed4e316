import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import { useMessageStore } from '@/store/modules/message'
import { usePumpStore } from '@/store/modules/pump'
import { leaveScreen } from '@/store/requests/context'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useMaterialWork } from './material/useMaterialWork'
import { usePumpWork } from './pump/usePumpWork'

const server = useLocalServer()
useTestStore()

it.each([
  {
    role: 'pump',
    useWork: usePumpWork,
    change: () => usePumpStore().finishPumpTask({ id: usePumpStore().getMyExecutingPumpTasks[0]?.pumpTaskID }),
  },
  {
    role: 'materialDriver',
    useWork: useMaterialWork,
    change() {
      const { getMaterialReceiptsForDriver, modifyMaterialReceiptState } = useMaterialdriverStore()
      const [{ sid = '' } = {}] = getMaterialReceiptsForDriver
      return modifyMaterialReceiptState({ data: { sid, state: 'mrs_waiting' } })
    },
  },
] as const)(
  'the $role home page starts with the work of the last visit, unless the user has changed it since',
  async (home) => {
    const { id } = await signInAs(home.role, server)
    async function visit(): Promise<[atFirst: unknown, loaded: unknown]> {
      const screen = effectScope()
      const { shown, refresh } = screen.run(() => home.useWork()) ?? {}
      const atFirst = shown?.value
      await refresh?.()
      screen.stop()
      leaveScreen()
      return [atFirst, shown?.value]
    }
    const [, work] = await visit()
    // A change to another kind of record keeps the cached work.
    const message = server.world.messages.rows.find(
      ({ receiverID, state }) => receiverID === id && state === 'ptms_new',
    )
    await useMessageStore().processMsg({ id: message?.taskMsgID })
    expect(await visit()).toEqual([work, work])
    await home.change()
    expect(await visit()).toEqual([undefined, expect.anything()])
  },
)
