import { onBeforeUnmount, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { RouteName } from '@/config/routeNames'
import type { Navigation } from '@/store/appBus'
import { currentSession } from '@/store/session/session'
import { currentScreen } from '@/store/requests/context'
import { useAppStore, type BottomButton, type MenuItem, type SingleButton, type TitleList } from '@/store/modules/app'
import { navigation } from './navigation'

interface ScreenFrame {
  /** False for a screen that extends to the top edge. */
  toolBar?: boolean
  title?: string
  /** Follows the title and is never cut off, however long the title is. */
  titleEnd?: string
  /** Titles to choose from in place of a single one. */
  titleList?: Omit<TitleList, 'visible'>
  /** Behind the tool bar and the screen; white by default. */
  background?: string
  /** Shows the back arrow, which leads to the named route or one screen back. */
  back?: boolean | RouteName
  menu?: MenuItem[]
  menuIcon?: string
  singleButton?: SingleButton
  /** Shows the role group's navigation below the screen. */
  bottomNav?: boolean
  /** Without buttons there is no bar. */
  bottomButtons?: BottomButton[]
  /** The home screen: other screens lead back to it, and the phone's back button asks before it closes the app. */
  home?: RouteName
}

/** Navigation functions for use after an `await`. They do nothing if the user has left the screen in the meantime. */
export type ScreenNavigation = Pick<Navigation, 'openRoute' | 'goBack'>

/**
 * Sets the bars around a screen. All options are set, so that nothing remains from the previous screen. They are set
 * again whenever `frame` changes or the store is reset.
 */
export function useScreen(frame: MaybeRefOrGetter<ScreenFrame>): ScreenNavigation {
  const stop = watch([() => toValue(frame), currentSession], ([current]) => applyFrame(current), { immediate: true })
  onBeforeUnmount(stop)

  const here = currentScreen()
  return {
    openRoute(...to) {
      if (here === currentScreen()) navigation.openRoute(...to)
    },
    goBack() {
      if (here === currentScreen()) navigation.goBack()
    },
  }
}

function applyFrame(frame: ScreenFrame): void {
  const app = useAppStore()
  const { titleList, back = false, menu = [], singleButton, bottomNav = false, bottomButtons, home } = frame
  app.setToolbarDisabled(frame.toolBar === false)
  app.setTitle(frame.title ?? '', frame.titleEnd)
  app.setTitleVisible(!titleList)
  app.setTitleList(
    titleList ? { ...titleList, visible: true } : { list: [], visible: false, change: null, curValue: '' },
  )
  app.setTitleStyle(frame.background ?? '#FFF')
  app.setBackDisabled(!back)
  app.setBackIcon(back ? 'arrow_back' : '')
  app.setBackSpecialRoute(typeof back === 'string' ? back : '')
  app.setMenuItems(menu)
  app.setMenuIcon(menu.length ? (frame.menuIcon ?? 'menu') : '')
  app.setMenuDisabled(!menu.length)
  app.setSingleButtonDisabled(!singleButton)
  app.setSingleButton(singleButton ?? { title: '', color: 'black', func: '' })
  app.setMsgInputVisible()
  app.setBottomNavVisible(bottomNav)
  app.setBottomBtn({ value: bottomButtons ?? [] })
  app.setBottomBtnVisible(Boolean(bottomButtons?.length))
  if (home) app.setHomePageRoute(home)
}
