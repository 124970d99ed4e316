import { SharedConstants } from './constants'

export interface CatalogueEntry {
  code: string
  color: 'error' | 'info'
  type: 'error' | 'info'
  text: { cn: string; en: string }
  /** False hides the snackbar instead of showing the text. */
  visible: boolean
}

type Row = [key: string, cn: string, overrides?: Partial<Pick<CatalogueEntry, 'color' | 'visible'>>]

/** The order matters: a message without an exact match uses the first entry whose key it contains. */
const rows: Row[] = [
  ['Error: Network Error', '网络异常,请检查网络'],
  ['Error: Request failed with status code 502', '服务器访问异常'],
  // `tips.ts` replaces the number with the seconds after which the request has timed out.
  ['Error: timeout of ms exceeded', `连接服务器超时(${SharedConstants.timeout / 1000}s)`],
  ['Error: 404 Not Found', '网页未找到'],
  ['Error: Request failed with status code 404', '请求不存在'],
  ['vcode:not found', '此手机号暂未注册'],
  ['vcode:account not found', '此手机号暂未注册'],
  ['vcode:手机号日频率限制', '手机号日频率限制'],
  ['vcode:to receive a new code, wait at least 60 seconds', '请等待60s后再获取新验证码'],
  [
    'login:verification code retry too many times',
    '验证码尝试次数过多（同一个验证码有效期10分钟，一天只能获取2次验证码）',
  ],
  ['login:account login from other device', '您的帐号已经在其他设备登录'],
  [
    'login:incorrect Username or Password. the user account will been locked minutes',
    '手机号或密码错误, 此号码将被锁定, 剩余时间(分钟)',
  ],
  ['login:the user account has been locked, remain minutes', '此号码被锁定, 请用验证码登录, 剩余时间(分钟)'],
  ['login:the user account has been locked, please input unlockCode', '此号码被锁定, 请用解锁码登录'],
  ['login:incorrect Username or Password. the user account has been locked', '手机号或密码错误, 用户账户已锁定'],
  ['login:the user account has been locked', '此号码被锁定, 请用验证码登录'],
  ['login:unlock code error', '解锁码错误'],
  ['login:user has unknown role', '无权登录，请联系管理员授权'],
  ['login:incorrect Username or Password', '手机号或密码错误'],
  ['login:not found', '没有找到该用户'],
  ['login:user not found', '没有找到该用户'],
  ['login:account not found', '没有找到该用户,请重新登录'],
  ['login:no rights or no roles', '您没有权限登录!'],
  ['login:token is expired', '当前登录无效!'],
  ['login:tenant access denied', '无权访问当前厂家，请重新登录'],
  ['login:user password changed', '用户密码已修改，请重新登录'],
  ['login:please switch to actual tenant', '您已经成为厂家正式用户，请重新登录', { color: 'info' }],
  ['login:the user account no tenant', '当前账号不属于任何租户，租户信息可能正在审核中，请等待！'],
  ['login:verification code error', '验证码错误'],
  ['register:verification code error', '验证码错误'],
  ['router:change page abnormally', '请不要非正常切换页面'],
  ['order:form invalid, cant commit', '当前表单填写有误, 提交失败'],
  ['order:', '服务端处理出错'],
  ['order:service has assigned to a different tenant', '服务端处理出错'],
  ['order:order state error', '订单当前状态不允许取消'],
  ['order:access denied', '没有权限'],
  ['ordersequences:order sequence id already exists', '订单序列已存在'],
  ['ordersequences:order state error', '订单当前状态不允许进行该操作'],
  ['ordersequences:', '服务端处理出错'],
  [
    'ordersequences:E11000 duplicate key error collection: kro-sit.ordersequences index: _tid_sid_ dup key: { : "demo", : null }',
    '服务端处理出错',
  ],
  [
    'ordersequences:json: cannot unmarshal string into Go struct field Order.technicalFeature of type []string',
    '传递的参数字段类型不匹配',
  ],
  ['ordersequences:token contains an invalid number of segments.', '用户权限无效'],
  ['ordersequences:Paramater taskID is nil.', '订单编号错误'],
  ['ordersequences:ObjectIDs must be exactly 12 bytes long (got 0)', '服务器处理出错'],
  ['waybill:not found', '货单编号错误'],
  ['waybill:invalid input to ObjectIdHex: "undefined"', '货单编号错误'],
  ['waybill:access denied', '没有权限'],
  ['order:not found', '订单编号错误'],
  ['ordersequences:not found', '该订单没有订单序列', { visible: false }],
  ['project:not found', '工程编号错误'],
  ['message:', '消息错误：'],
  ['message:order message has been processed', '反馈已经被处理'],
  ['file:no file found, the filename should like file1,file2,file3...', '没有找到可以上传的文件'],
  ['unknown error', '未能解析的错误'],
  ['order:form invaild, cant commit', '当前表单填写有误, 提交失败'],
  ['car:access denied', '无搅拌车驾驶权限'],
  ['car:vehicle not found', '找不到车辆'],
  ['car:vehicle disabled', '车辆已禁用'],
  ['car:an other driver is on duty, please contact', '另一个司机当班中, 请联系'],
  ["car:you are not in mixer's binded driver list", '用户不在车辆绑定司机列表'],
  ['car:vehicle state error', '车辆工作中不能休班'],
  ['car:GPS data not found', '未获取到车辆GPS'],
  ['car:invalid input to ObjectIdHex: "undefined"', '车辆信息获取异常'],
  ['register:this mobile has initiated an application', '该商户已申请，若是新商户只允许同时申请一个'],
  ['lab:analysis picture failed ', '图片识别失败，请重试'],
  ['qrcode:not found', '二维码无效'],
  ['waybillInfo:not found', '货单编号错误'],
  ['waybillInfo:access denied', '没有权限'],
  ['waybill state error', '货单当前状态不允许该操作'],
  ['login:session expired', '登录已过期，请重新登录'],
]

/** Error messages for users, by the request's prefix and the server's message. */
export const MessageCatalogue: Readonly<Record<string, CatalogueEntry>> = Object.fromEntries(rows.map(toEntry))

function toEntry([key, cn, { color = 'error', visible = true } = {}]: Row): [string, CatalogueEntry] {
  const en = key.replace(/^[a-z]\w*:/, '') || 'server error'
  return [key, { code: '', color, type: color, text: { cn, en }, visible }]
}
