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
  /** Text after the title. It stays visible if a long title is cut off. */
  titleEnd?: string
  /** A list of titles from which the user can choose, in place of `title`. */
  titleList?: Omit<TitleList, 'visible'>
  /** Background color of the tool bar and the screen; white by default. */
  background?: string
  /** Shows the back arrow. It leads to the previous screen, or to the named one. */
  back?: boolean | RouteName
  /** Entries of the menu at the right of the tool bar. */
  menu?: MenuItem[]
  menuIcon?: string
  /** A button at the right of the tool bar, shown if there is no `menu`. */
  singleButton?: SingleButton
  /** Shows the tabs of the user's role group below the screen. */
  bottomNav?: boolean
  /** Buttons below the screen; see `useBottomActions`. */
  bottomButtons?: BottomButton[]
  /**
   * Makes this route the home screen until another screen sets a new one. Usually, it is the screen's own route. On the
   * home screen, pressing the phone's back button twice closes the app. The back arrow of some screens leads to it.
   */
  home?: RouteName
}

/** Navigation functions for use after an `await`. They do nothing if the user has left the screen in the meantime. */
export type ScreenNavigation = Pick<Navigation, 'openRoute' | 'goBack'>

interface ScreenFunctions extends ScreenNavigation {
  /**
   * Whether the user is still on the screen. If not, messages must name their record, because the user may already be
   * looking at another one.
   */
  isOpen: () => boolean
}

/**
 * Configures the bars around a screen. Call it once in the screen's setup. Omitted options get their defaults, so that
 * nothing remains from the previous screen except `home`. If `frame` is a function or a ref, the bars are updated
 * whenever it changes.
 */
export function useScreen(frame: MaybeRefOrGetter<ScreenFrame>): ScreenFunctions {
  // A new session resets the store, so the bars must be set again.
  const stop = watch([() => toValue(frame), currentSession], ([current]) => applyFrame(current), { immediate: true })
  onBeforeUnmount(stop)

  const screen = currentScreen()
  const isOpen = () => screen === currentScreen()
  return {
    openRoute(...to) {
      if (isOpen()) navigation.openRoute(...to)
    },
    goBack() {
      if (isOpen()) navigation.goBack()
    },
    isOpen,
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
  // This must follow `setBackDisabled`, which clears the route.
  app.setBackSpecialRoute(typeof back === 'string' ? back : '')
  app.setMenuItems(menu)
  app.setMenuIcon(menu.length ? (frame.menuIcon ?? 'menu') : '')
  app.setMenuDisabled(!menu.length)
  app.setSingleButtonDisabled(!singleButton)
  app.setSingleButton(singleButton ?? { title: '', color: 'black', func: '' })
  app.setBottomNavVisible(bottomNav)
  app.setBottomBtn({ value: bottomButtons ?? [] })
  app.setBottomBtnVisible(Boolean(bottomButtons?.length))
  if (home) app.setHomePageRoute(home)
}
