import { defineStore } from 'pinia'
import { funcConvertRolesGroupRightName } from '../session/userRoleGroups'
import { useLoginStore } from './login'

const ADD_ORDER = 'construction-login.add-order'

/** Decides which buttons, menu entries and screen parts the user sees. */
export const useRightStore = defineStore('right', {
  state: () => ({
    /** Rights that are disabled for the current project, even if the user has them. */
    curNoButtonRights: [] as string[],
  }),

  getters: {
    judgeHasRight(state): (rightName: string) => boolean {
      const login = useLoginStore()
      return (rightName) => {
        const right = funcConvertRolesGroupRightName(rightName, login.getUserRoleGroup?.name)
        return !state.curNoButtonRights.includes(right) && (login.getUserRoleRights ?? []).includes(right)
      }
    },
  },

  actions: {
    /** Disables ordering for customers who don't manage the current project. */
    setNoOrderSubmitCustomerButtonRights(): void {
      this.curNoButtonRights = [ADD_ORDER]
    },
    clearNoOrderSubmitCustomerButtonRights(): void {
      this.curNoButtonRights = []
    },
  },
})
