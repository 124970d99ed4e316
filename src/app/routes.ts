import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import { routePath, ROUTE_NAMES, type RouteName } from '@/config/routeNames'
import KroNetworkError from './KroNetworkError.vue'
import KroRoot from './KroRoot.vue'

type Screen = () => Promise<Component>

export const NOT_FOUND = '*'

/** The screens by route name, each but the shell's own loaded when it is first opened. */
const screens: Partial<Record<RouteName, Screen | Component>> = {
  pwdlogin: () => import('@/account/KroPwdLogin.vue'),
  changetenantforlogin: () => import('@/account/KroChangeTenantForLogin.vue'),
  changetenantformyinfo: () => import('@/account/KroChangeTenantForMyInfo.vue'),
  changerolegroupformyinfo: () => import('@/account/KroChangeRoleGroupForMyInfo.vue'),
  myinfo: () => import('@/account/KroMyInfo.vue'),
  rwbmyinfo: () => import('@/account/RwbMyInfo.vue'),
  myaccountinfo: () => import('@/account/KroMyAccountInfo.vue'),
  myaccountmessage: () => import('@/account/KroMyAccountMessage.vue'),
  about: () => import('@/account/KroAbout.vue'),
  licence: () => import('@/account/KroLicence.vue'),
  privacy: () => import('@/account/KroPrivacy.vue'),
  homepage: () => import('@/home/KroHomePage.vue'),
  waybilllist: () => import('@/waybills/KroWaybillList.vue'),
  waybillinfo: () => import('@/waybills/KroWaybillInfo.vue'),
  qrcodeshow: () => import('@/waybills/KroQrcodeShow.vue'),
  qrcodecreate: () => import('@/waybills/KroQrcodeCreate.vue'),
  qrcodescan: () => import('@/waybills/KroQrcodeScan.vue'),
  ordercreateguider: () => import('@/orders/guide/KroOrderCreateGuider.vue'),
  rwbordercreateguider: () => import('@/orders/guide/RwbOrderCreateGuider.vue'),
  rwborderinfo: () => import('@/orders/RwbOrderInfo.vue'),
  orderlist: () => import('@/orders/KroOrderList.vue'),
  rwborderlist: () => import('@/orders/KroOrderList.vue'),
  scheorderschedule: () => import('@/dispatch/schedule/KroScheOrderSchedule.vue'),
  scheorderreschedule: () => import('@/dispatch/schedule/KroScheOrderReSchedule.vue'),
  scheorderreserve: () => import('@/dispatch/schedule/KroScheOrderReserve.vue'),
  scheorderstart: () => import('@/dispatch/schedule/KroScheOrderStart.vue'),
  scheorderterminate: () => import('@/dispatch/schedule/KroScheOrderTerminate.vue'),
  scheordercancelschedule: () => import('@/dispatch/schedule/KroScheOrderCancelSchedule.vue'),
  pdfviewer: () => import('@/common/pdf/KroPDFViewer.vue'),
  // Nothing more can be loaded once the connection is lost.
  networkerror: KroNetworkError,
  root: KroRoot,
  [NOT_FOUND]: () => import('./Kro404NotFound.vue'),
}

export const routes: RouteRecordRaw[] = ROUTE_NAMES.flatMap((name) => {
  const component = screens[name]
  return component ? [{ name, path: name === NOT_FOUND ? '/:missing(.*)*' : routePath(name), component }] : []
})
