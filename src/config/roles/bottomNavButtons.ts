import { EditionFlags, type EditionValues } from '../editions'
import type { RouteName } from '../routeNames'

export interface BottomNavButton {
  /** Buttons are sorted by this number: 0 for home, 999 for messages, 1000 for My page, and 1 to 3 for all others. */
  id: number
  name: string
  icon: string
  /** Number on the badge; 0 hides it. */
  tips: number
  click: { params: RouteName }
  disabled: boolean
  /** The placeholder "%group-login%" is replaced by the login right of the user's role group. */
  rightName?: string
}

export function bottomNavButtonsOf({ isDev }: Pick<EditionValues, 'isDev'>) {
  return {
    homepage: home('homepage'),
    homepageaccount: home('homepageaccount'),
    homepagebossplatform: home('homepagebossplatform'),
    homepageboss: home('homepageboss'),
    homepagedriver: home('homepagedriver'),
    homepagecustomer: home('homepagecustomer'),
    homepagematerialdriver: home('homepagematerialdriver'),
    homepagedwn: home('homepagedwn'),
    homepageequipment: home(isDev ? 'homepageequipment' : 'homepage', 'equipment-login'),
    homepagezel: home('homepagezel'),
    homepagepump: home('homepagepump'),
    homepagepipe: home('homepage', 'pipe-login.homepage'),
    materialdriverwaybilllist: button(1, '货单', 'folder', 'materialdriverwaybilllist'),
    kindsofstatis: button(1, '统计', 'assessment', 'kindsofstatis'),
    orderlist: button(1, '订单', 'folder', 'orderlist'),
    waybilllistcustomer: button(2, '货单', 'folder', 'waybilllist', 'construction-login.waybill'),
    waybilllist: button(2, '货单', 'folder', 'waybilllist'),
    aiagrexlist: button(2, '识别历史', 'folder', 'aiagrexlist'),
    driverauxiliarylist: button(3, '辅助单', 'folder', 'driverauxiliarylist'),
    pumpschedule: button(3, '泵送派单', 'assignment', 'pumpschedule', '%group-login%.pump-manage'),
    pumptasklist: button(3, '任务单', 'folder', 'pumptasklist'),
    pipetasklist: button(3, '接管任务', 'folder', 'pipetasklist'),
    message: button(999, '消息', 'message', 'messagebox'),
    myinfo: button(1000, '我的', 'info', 'myinfo'),
    myaccountinfo: button(1000, '我的', 'info', 'myaccountinfo'),
  } satisfies Record<string, BottomNavButton>
}

/** The buttons of the bottom navigation, except those of the rwb role groups. */
export const BottomNavButtons: Readonly<ReturnType<typeof bottomNavButtonsOf>> = bottomNavButtonsOf(EditionFlags)

/** The rwb role groups have their own home page and My page. */
export const RwbNavButtons = {
  rwbhomepage: home('rwbhomepage'),
  rwbmyinfo: button(1000, '我的', 'info', 'rwbmyinfo'),
}

function home(route: RouteName, rightName?: string): BottomNavButton {
  return button(0, '首页', 'home', route, rightName)
}

function button(id: number, name: string, icon: string, route: RouteName, rightName?: string): BottomNavButton {
  return { id, name, icon, tips: 0, click: { params: route }, disabled: false, rightName }
}
