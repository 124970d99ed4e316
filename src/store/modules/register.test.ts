import { expect, it } from 'vitest'
import { demoMobileNo } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from './app'
import { useRegisterStore } from './register'

const server = useLocalServer()
useTestStore()

const mobileNo = '13900000001'

it('registers a new user without sending the password or the code in the URL', async () => {
  const register = useRegisterStore()
  await register.checkExistNew({ data: { mobileNo } })
  expect(register.getRegisterExist).toBe(false)

  await register.sendRegisterVcodeNew({ data: { mobileNo } })
  const vcode = server.world.smsCodes.find(mobileNo)?.code ?? ''
  const account = { mobileNo, name: '新客户', password: 'secret-1', vcode, tenantRegName: '新商户' }
  await register.sendRegisterInfoNew({ data: account })

  expect(server.requests().map(({ query }) => query)).toEqual([
    {},
    {},
    { mobileNo, name: '新客户', tenantRegName: '新商户' },
  ])
  await register.checkExist({ data: { mobileNo } })
  expect(register.getRegisterExist).toBe(true)
})

it('looks for a new account only if a registration got no response, not if it was rejected', async () => {
  const register = useRegisterStore()
  const existingAccount = { mobileNo: demoMobileNo('customer'), name: '客户', password: 'secret-1', vcode: '000000' }
  await expect(register.sendRegisterInfo({ data: existingAccount })).rejects.toThrow()
  await expect(register.sendRegisterInfoNew({ data: existingAccount })).rejects.toThrow()

  await register.sendRegisterVcode({ data: { mobileNo } })
  const vcode = server.world.smsCodes.find(mobileNo)?.code ?? ''
  server.fail({ path: '/user/api/v1/auth/new', status: 504, processed: true, times: 1 })
  await register.sendRegisterInfo({ data: { ...existingAccount, mobileNo, vcode } })
  expect(server.world.users.rows.some((user) => user.mobileNo === mobileNo)).toBe(true)
})

it('only sendRegisterVcodeNew itself shows why a second code is not sent', async () => {
  const register = useRegisterStore()
  await register.sendRegisterVcode({ data: { mobileNo } })

  await expect(register.sendRegisterVcode({ data: { mobileNo } })).rejects.toThrow()
  expect(useAppStore().snackbar.visible).toBe(false)
  await expect(register.sendRegisterVcodeNew({ data: { mobileNo } })).rejects.toThrow()
  expect(useAppStore().snackbar.text).toBe('请等待60s后再获取新验证码')
})

it('lists the application that the user has just sent', async () => {
  const register = useRegisterStore()
  const { name } = await signInAs('noPlant', server)
  const applicantMobileNo = demoMobileNo('noPlant')
  await register.fetchTenantsNew({ data: { keyword: '湘湖' } })
  const [plant] = register.getTenants
  await register.fetchUserRole({ data: { tid: plant?.tid ?? '', type: 'sajt_rmcmanufacturers' } })
  const appJobSid = register.getUserRole.find((job) => job.name === '泵工')?.sid ?? ''

  await register.userRegister({
    data: { tid: plant?.tid ?? '', mobileNo: applicantMobileNo, name, appJobSid, detail: '{}', remark: '' },
  })
  for (const list of [register.fetchRegisterInfo, register.fetchRegisterInfoNew]) {
    await list({ mobileNo: applicantMobileNo })
    expect(register.getRegisterInfo).toMatchObject([{ tenantName: plant?.tenantName, job: '泵工', state: 'pending' }])
  }
})
