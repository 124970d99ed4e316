import { beforeEach } from 'vitest'
import { createApp } from 'vue'
import type { useLocalServer } from '@devserver/testing'
import { demoMobileNo, type DemoRole } from '@devserver/accounts'
import { navigation } from '@/app/navigation'
import { addMessages } from '@/config/messages'
import type { RouteName } from '@/config/routeNames'
import { serverMessages } from '@/config/serverMessages'
import { createStateStore } from '@/store'
import { AppBus } from '@/store/appBus'
import { createFacade } from '@/store/facade'
import { useLoginStore } from '@/store/modules/login'
import type { UserInfo } from '@/store/records/account'

/** Creates a new store for each test, without any screens. Returns the names of the opened routes. */
export function useTestStore(): RouteName[] {
  const opened: RouteName[] = []
  beforeEach(() => {
    opened.length = 0
    createApp({}).use(createStateStore())
    Object.assign(navigation, {
      openRoute: (name: RouteName) => void opened.push(name),
      goBack: () => undefined,
      currentRoute: () => opened.at(-1),
      restart: () => undefined,
    })
    AppBus.vm = Object.assign(createFacade(), navigation)
    addMessages(serverMessages)
  })
  return opened
}

/**
 * Signs in as a demo user with all rights of their role. Then clears the recorded requests, and simulates a touch, so
 * that errors are shown again.
 */
export async function signInAs(role: DemoRole, server: ReturnType<typeof useLocalServer>): Promise<UserInfo> {
  const login = useLoginStore()
  const token = await server.signIn(demoMobileNo(role))
  login.setLoginSuccess({ value: { token, expire: '', accountOID: '' } })
  await login.fetchAuthInfo()
  server.requests().length = 0
  window.dispatchEvent(new Event('pointerdown'))
  if (!login.getUserInfo) throw new Error(`${role} is not signed in`)
  return login.getUserInfo
}
