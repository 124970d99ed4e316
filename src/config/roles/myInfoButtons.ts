import { keyed } from '../vocabulary/tables'

/** Rows that a role group can have on the page 我的. `RoleRows.vue` adds their icons and actions. */
export const MyInfoButtons = keyed('id', {
  carInfo: { title: '我的车辆' },
  changeTenant: { title: '切换当前搅拌站' },
  changeRoleGroup: { title: '切换当前角色组' },
  changeProject: { title: '切换当前工程' },
  setPhoto: { title: '我的头像设置' },
  changePhoneNo: { title: '更换手机号码' },
})

export type MyInfoButtonId = keyof typeof MyInfoButtons

export interface MyInfoButton {
  readonly id: MyInfoButtonId
  readonly title: string
}
