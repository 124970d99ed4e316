import { listRows, recordOf } from '../query'
import { publicRoute, GatewayError, route, type Route } from '../route'

/** A plant's record, its settings and its reference lists. */
export const tenants: Route[] = [
  route('GET', 'TENANT_INFO_BY_TOKEN_URL', ({ tenant }) => {
    if (!tenant) throw new GatewayError('the user account no tenant')
    return { data: tenant }
  }),
  route('GET', 'CONFIG_URL', ({ world, query }) => {
    const { code, key } = recordOf(query.filter)
    return listRows(world.configs.rows, {
      filter: { ...(code !== undefined && { code }), ...(key !== undefined && { key }) },
    })
  }),
  route('GET', 'RMCPLANTS_URL', ({ world, session, query }) =>
    listRows(
      world.mixingLines.rows.filter(({ tid }) => tid === session.tid),
      query,
    ),
  ),
  route('GET', 'GRADES_URL', ({ world, query }) => listRows(world.grades.rows, query)),
  route('GET', 'FEATURES_URL', ({ world, query }) => listRows(world.features.rows, query)),
  route('GET', 'CODE_REFER_URL', ({ world, query }) => listRows(world.codes.rows, { filter: { type: query.type } })),

  publicRoute('GET', 'AUTH_LICENCE_URL', () => ({ data: { Content: licence } })),
  publicRoute('GET', 'AUTH_PRIVACY_URL', () => ({ data: { Content: privacy } })),
]

const licence = [
  '软件许可与服务协议',
  '一、本协议是您与Mixora之间关于使用本软件的约定。',
  '二、您应妥善保管自己的账号和密码, 并对该账号下的操作负责。',
  '三、本软件中的订单、货单和位置信息仅供混凝土供应业务使用。',
  '四、您可以随时在"关于"页面申请注销账号。',
].join('\n\n')

const privacy = [
  '隐私政策',
  '一、我们收集您的手机号、姓名和所属单位, 用于登录和业务联系。',
  '二、行驶和卸料过程中会使用车辆与手机的位置, 用于调度和签收。',
  '三、您拍摄的照片只用于相应的反馈和单据。',
  '四、未经您同意, 我们不会向无关的第三方提供您的个人信息。',
].join('\n\n')
