import { defineStore } from 'pinia'
import type { BottomNavButton } from '@/config/roles/bottomNavButtons'
import type { RouteName } from '@/config/routeNames'
import { BUTTON_STYLES, DESTRUCTIVE_TITLES } from '@/config/buttonStyles'
import type { PlatformName } from '@/platform'
import { showAlert } from '@/ui/alert'
import { AppBus } from '../appBus'
import type { Value } from '../types'
import {
  findReport,
  findReportList,
  saveReport,
  REPORT_LIST_NAMES,
  REPORT_LISTS,
  getReports,
  removeReport,
  type PendingReport,
  type ReportListName,
  type WithdrawnReport,
} from './reportLists'

export interface MenuItem {
  title: string
  /** Absent on the entry for the view that is open now. */
  func?: () => void
  /** Marks the menu with a red dot, because there is something new behind this entry. */
  hasNews?: boolean
  params?: unknown
  rightName?: string
}

export interface BottomButton {
  title: string
  func?: (params: unknown) => void
  params?: unknown
  name?: string
  icon?: string
  rightName?: string
  style?: string
  primary?: boolean
  danger?: boolean
  loading?: boolean
  disabled?: boolean
}

export interface TitleList {
  /** Titles may repeat, so entries are identified by their value. */
  list: readonly { title: string; value: string }[]
  visible: boolean
  change: ((value: string) => void) | null
  curValue: string
}

export interface SingleButton {
  title: string
  color: string
  func: (() => void) | ''
}

/** A button of the bottom navigation with its badge: a count, or "..." for many. */
export type NavButton = Omit<BottomNavButton, 'tips'> & { tips: number | string }

interface SnackbarState {
  visible: boolean
  color: string
  mode: string
  x: string
  y: string
  timeout: number
  /** Shows this message until the user taps, instead of for `timeout`. Survives a restart of the app. */
  untilTap: boolean
  text: string
}

function initialState() {
  return {
    toolBar: {
      title: { title: 'Mixora', visible: true, end: '' },
      /** The background of the bar and of the screen. */
      titleStyle: { value: '#FFF' },
      titleList: { list: [], visible: false, change: null, curValue: '' } as TitleList,
      /** Hides the whole bar. */
      toolbarDisabled: false,
      backDisabled: true,
      backSpecialRoute: '' as RouteName | '',
      backSpecialParams: null as object | null,
      homePageRoute: '' as RouteName | '',
      backIcon: '',
      /** Hides the menu, so that `singleButton` can take its place. */
      menuDisabled: true,
      menuIcon: '',
      menuItems: [] as MenuItem[],
      singleButtonDisabled: true,
      singleButton: { title: '', color: 'black', func: '' } as SingleButton,
    },
    bottomNav: { activeBtn: '', visible: false, buttons: [] as NavButton[] },
    bottomBtn: { visible: false, buttons: [] as BottomButton[] },
    msgInput: { visible: false },
    content: { height: 'calc(100vh - 48px - 4rem)', innerHeight: '100vh', scrollTop: '0', bottomHeight: '56px' },
    snackbar: {
      visible: false,
      color: '',
      mode: '',
      x: '',
      y: 'top',
      timeout: 3000,
      untilTap: false,
      text: "Hello, I'm a snackbar",
    } as SnackbarState,
    platform: null as PlatformName | null,
    /** False after a sign-in by SMS code. The pages for setting and changing the password set it to true. */
    isPwd: true,
    isShowLoading: false,
    showLoadingLabel: '',
    /**
     * `searchFilterPageType` selects the list whose search the screen `searchmsgfilter` edits. At present, no screen
     * changes it, and none uses `orderHistoryPageType`.
     */
    pageType: { searchFilterPageType: 'waybill', orderHistoryPageType: 'order' },
    /** Id of the message-poll timer. */
    timer: 0,
  }
}

/**
 * State of the app shell (bars, snackbar, loading overlay), and access to the user's recent reports. Screens configure
 * the bars with `useScreen`, which explains the options.
 */
export const useAppStore = defineStore('app', {
  state: initialState,

  getters: {
    getTitle: (state) => state.toolBar.title.title,
    getTitleInfo: (state) => state.toolBar.title,
    getTitleStyle: (state) => state.toolBar.titleStyle.value,
    getTitleList: (state) => state.toolBar.titleList,
    getToolbarDisabled: (state) => state.toolBar.toolbarDisabled,
    getBackDisabled: (state) => state.toolBar.backDisabled,
    getBackSpecialRoute: (state) => state.toolBar.backSpecialRoute,
    getBackSpecialParams: (state) => state.toolBar.backSpecialParams,
    getHomePageRoute: (state) => state.toolBar.homePageRoute,
    getBackIcon: (state) => state.toolBar.backIcon,
    getSingleButtonDisabled: (state) => state.toolBar.singleButtonDisabled,
    getSingleButton: (state) => state.toolBar.singleButton,
    getMenuDisabled: (state) => state.toolBar.menuDisabled,
    getMenuIcon: (state) => state.toolBar.menuIcon,
    getMenuItems: (state) => state.toolBar.menuItems,
    getBottomNavVisible: (state) => state.bottomNav.visible,
    getBottomNavButtons: (state) => state.bottomNav.buttons,
    getBottomActiveBtn: (state) => state.bottomNav.activeBtn,
    getBottomBtnVisible: (state) => state.bottomBtn.visible,
    getBottomBtn: (state) => state.bottomBtn.buttons,
    getMsgInputVisible: (state) => state.msgInput.visible,
    getContentHeight: (state) => state.content.height,
    getContentInnerHeight: (state) => state.content.innerHeight,
    getContentBottomHeight: (state) => state.content.bottomHeight,
    getScrollTop: (state) => state.content.scrollTop,
    getSnackBar: (state) => state.snackbar,
    getPlatform: (state) => state.platform,
    getIsPwd: (state) => state.isPwd,
    getIsShowLoading: (state) => state.isShowLoading,
    getShowLoadingLabel: (state) => state.showLoadingLabel,
    getTimer: (state) => state.timer,
    getPageType: (state) => state.pageType,
    getSearchFilterPageType: (state) => state.pageType.searchFilterPageType,
    getOrderHistoryPageType: (state) => state.pageType.orderHistoryPageType,
    ...reportGetters(),
  },

  actions: {
    /** `end` is appended to the title, and stays visible if a long title is truncated. */
    setTitle(title: string, end = ''): void {
      Object.assign(this.toolBar.title, { title, end })
    },
    setTitleVisible(visible: boolean): void {
      this.toolBar.title.visible = visible
    },
    setTitleStyle(background: string): void {
      this.toolBar.titleStyle.value = background
    },
    setTitleList(list: TitleList): void {
      this.toolBar.titleList = { ...list, list: [...list.list] }
    },
    setToolbarDisabled(disabled: boolean): void {
      this.toolBar.toolbarDisabled = disabled
    },
    /** Also clears the back arrow's special route. */
    setBackDisabled(disabled: boolean): void {
      this.toolBar.backDisabled = disabled
      this.toolBar.backSpecialRoute = ''
    },
    setBackSpecialRoute(route: RouteName | ''): void {
      this.toolBar.backSpecialRoute = route
    },
    setBackSpecialParams(params: object | null): void {
      this.toolBar.backSpecialParams = params
    },
    setHomePageRoute(route: RouteName | ''): void {
      this.toolBar.homePageRoute = route
    },
    setBackIcon(icon: string): void {
      this.toolBar.backIcon = icon
    },
    setMenuDisabled(disabled: boolean): void {
      this.toolBar.menuDisabled = disabled
    },
    setMenuIcon(icon: string): void {
      this.toolBar.menuIcon = icon
    },
    setMenuItems(items: MenuItem[] | undefined): void {
      this.toolBar.menuItems = filterPermitted(items ?? [])
    },
    setSingleButtonDisabled(disabled: boolean): void {
      this.toolBar.singleButtonDisabled = disabled
    },
    setSingleButton(button: SingleButton): void {
      this.toolBar.singleButton = button
    },

    setBottomNavVisible(visible: boolean): void {
      this.bottomNav.visible = visible
    },
    setBottomNavButtons({ value }: Value<NavButton[]>): void {
      this.bottomNav.buttons = value
    },
    setBottomActiveBtn({ value }: Value<string>): void {
      this.bottomNav.activeBtn = value
    },
    /** Shows the number of unread messages and chats on the message button. */
    setMessageTips({ value }: Value<number>): void {
      for (const button of this.bottomNav.buttons) {
        if (button.name === '消息') button.tips = value > 99 ? '...' : value
      }
    },
    setBottomBtnVisible(visible: boolean): void {
      this.bottomBtn.visible = visible
    },
    /** Shows the buttons that the user has rights to. The last one is the primary button, unless it is destructive. */
    setBottomBtn({ value }: Value<BottomButton[]>): void {
      const permitted = filterPermitted(value)
      permitted.forEach((button, index) => {
        button.style = BUTTON_STYLES[permitted.length]
        button.danger = DESTRUCTIVE_TITLES.test(button.title)
        button.primary = index === permitted.length - 1 && !button.danger
      })
      this.bottomBtn.buttons = permitted
    },
    setBottomBtnLoading({ index, flag }: { index: number; flag: boolean }): void {
      const button = this.bottomBtn.buttons[index]
      if (button) Object.assign(button, { loading: flag, disabled: flag })
    },
    /** Always hides the message input, because no screen uses it. */
    setMsgInputVisible(): void {
      this.msgInput.visible = false
    },

    setContentHeight({ value }: Value<string>): void {
      this.content.height = value
    },
    setContentInnerHeight({ value }: Value<string>): void {
      this.content.innerHeight = value
    },
    setContentBottomHeight({ value }: Value<string>): void {
      this.content.bottomHeight = value
    },
    setScrollTop({ value }: Value<string>): void {
      this.content.scrollTop = value
    },
    setSnackBar({ value }: Value<Partial<SnackbarState>>): void {
      this.snackbar = { ...this.snackbar, untilTap: false, ...value }
    },
    setIsShowLoading({ value, showLoadingLabel = '' }: Value<boolean> & { showLoadingLabel?: string }): void {
      this.isShowLoading = value
      this.showLoadingLabel = showLoadingLabel
    },

    setPlatform(platform: PlatformName | null): void {
      this.platform = platform
    },
    setIsPwd({ value }: Value<boolean>): void {
      this.isPwd = value
    },
    setTimer(timer: number): void {
      this.timer = timer
    },
    setSearchFilterPageType(type: string): void {
      this.pageType.searchFilterPageType = type
    },
    setOrderHistoryPageType(type: string): void {
      this.pageType.orderHistoryPageType = type
    },

    ...reportActions(),

    removeLastAlterForOrder({ value }: Value<{ taskID: string }>): void {
      removeReport('lastAlterForOrder', value.taskID)
    },
    /** Removes a withdrawn report, so that the user can send it again. */
    removeLastReport({ value }: Value<WithdrawnReport>): void {
      const name = findReportList(value.msgType)
      if (!name) return showAlert({ title: '未处理消息', message: value.msgType })
      removeReport(name, value[REPORT_LISTS[name].key])
    },
  },
})

function filterPermitted<T extends { rightName?: string }>(entries: T[]): T[] {
  return entries.filter((entry) => !entry.rightName || AppBus.vm.judgeHasRight()(entry.rightName))
}

type ReportLookup = {
  (id?: null): PendingReport[]
  (id: string): Partial<PendingReport>
}
type ReportGetters = { [L in ReportListName as `get${Capitalize<L>}`]: () => ReportLookup }
type ReportActions = {
  [L in ReportListName as `set${Capitalize<L>}`]: (payload: Value<Partial<PendingReport>>) => void
}

/**
 * Creates a getter for each list in `REPORT_LISTS`, such as `getLastReportForOrder` and `getLastReportReturn`. It returns
 * the whole list, or the entry for an id.
 */
function reportGetters(): ReportGetters {
  const getters = REPORT_LIST_NAMES.map((name) => [
    `get${capitalize(name)}`,
    () => (id?: string | null) => (id == null ? getReports(name) : (findReport(name, id) ?? {})),
  ])
  return Object.fromEntries(getters) as ReportGetters
}

/**
 * Creates an action for each list in `REPORT_LISTS`, such as `setLastReportForOrder` and `setLastReportReturn`. It adds
 * or updates the entry of one record.
 */
function reportActions(): ReportActions {
  const actions = REPORT_LIST_NAMES.map((name) => [
    `set${capitalize(name)}`,
    ({ value }: Value<Partial<PendingReport>>) => saveReport(name, value),
  ])
  return Object.fromEntries(actions) as ReportActions
}

function capitalize(name: string): string {
  return name.charAt(0).toUpperCase() + name.slice(1)
}
