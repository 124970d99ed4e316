import { onBeforeUnmount, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { RouteName } from '@/config/routeNames'
import { AppBus, type Navigation } from '@/store/appBus'
import { currentSession } from '@/store/session'
import { currentScreen } from '@/store/wanted'
import type { BottomButton, MenuItem, SingleButton, TitleList } from '@/store/modules/app'

export interface ScreenFrame {
  /** False for a screen that begins at the top edge. */
  toolBar?: boolean
  title?: string
  /** Names to choose from in place of the title. */
  titleList?: Omit<TitleList, 'visible'>
  /** The tool bar's background. */
  background?: string
  /** Shows the back arrow; a route's name leads there instead of one screen back. */
  back?: boolean | RouteName
  menu?: MenuItem[]
  menuIcon?: string
  singleButton?: SingleButton
  /** The role group's navigation below the screen. */
  bottomNav?: boolean
  bottomButtons?: BottomButton[]
  /** The first screen of a role group: the back key asks before it leaves the client. */
  home?: RouteName
}

/** The ways out of a screen for what goes on after a wait: a user who has gone elsewhere meanwhile stays there. */
type WaysOut = Pick<Navigation, 'openRoute' | 'goBack'>

/**
 * A screen's whole conversation with the bars around it. Everything is set anew on entry, so nothing of
 * the last screen stays, and again whenever the frame changes or the store was reset; after leaving
 * nothing more is set.
 */
export function useScreen(frame: MaybeRefOrGetter<ScreenFrame>): WaysOut {
  const stop = watch([() => toValue(frame), currentSession], ([current]) => applyFrame(current), { immediate: true })
  onBeforeUnmount(stop)

  const here = currentScreen()
  return {
    openRoute(...to) {
      if (here === currentScreen()) AppBus.vm.openRoute(...to)
    },
    goBack() {
      if (here === currentScreen()) AppBus.vm.goBack()
    },
  }
}

function applyFrame(frame: ScreenFrame): void {
  const { vm } = AppBus
  const { titleList, back = false, menu = [], singleButton, bottomNav = false, bottomButtons, home = '' } = frame
  vm.setToolbarDisabled(frame.toolBar === false)
  vm.setTitle(frame.title ?? '')
  vm.setTitleVisible(!titleList)
  vm.setTitleList(
    titleList ? { ...titleList, visible: true } : { list: [], visible: false, change: null, curValue: '' },
  )
  vm.setTitleStyle(frame.background ?? '#FFF')
  vm.setBackDisabled(!back)
  vm.setBackIcon(back ? 'arrow_back' : '')
  vm.setBackSpecialRoute(typeof back === 'string' ? back : '')
  vm.setMenuItems(menu)
  vm.setMenuIcon(menu.length ? (frame.menuIcon ?? 'menu') : '')
  vm.setMenuDisabled(!menu.length)
  vm.setSingleButtonDisabled(!singleButton)
  vm.setSingleButton(singleButton ?? { title: '', color: 'black', func: '' })
  vm.setMsgInputVisible()
  vm.setBottomNavVisible(bottomNav)
  vm.setBottomBtn({ value: bottomButtons ?? [] })
  vm.setBottomBtnVisible(Boolean(bottomButtons))
  vm.setHomePageRoute(home)
}
