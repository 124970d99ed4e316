import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import axios from 'axios'
import { ApiEndpoints } from '@/config/endpoints'
import { paymentMerchant } from '@/config/developerServices'
import { platform, type PaymentRequest } from '@/platform'
import { randomString } from '@/util/randomString'

type Fields = Readonly<Record<string, string>>

const REQUEST_TIMEOUT_MS = 8000

const kinds = {
  NATIVE: { body: '二维码支付测试', numberPrefix: 'NATIVE', appid: 'appServerNumber' },
  APP: { body: 'app支付测试', numberPrefix: 'app_pay', appid: 'appid' },
} as const

/** Places an order for one fen and returns the payment service's response. */
export async function placeOrder(kind: keyof typeof kinds): Promise<Fields> {
  const { apiAddress, mch_id, mch_key, ipLookupUrl, ...ids } = paymentMerchant
  const { body, numberPrefix, appid } = kinds[kind]
  const order = addSignature(
    {
      appid: ids[appid],
      mch_id,
      body,
      out_trade_no: numberPrefix + randomString(12),
      nonce_str: randomString(32),
      total_fee: '1',
      spbill_create_ip: await fetchPublicIp(ipLookupUrl),
      notify_url: ApiEndpoints.BASE_URL,
      trade_type: kind,
    },
    mch_key,
  )
  const reply = await axios.post<string>(`${apiAddress}/pay/unifiedorder`, toXml(order), {
    headers: { 'Content-Type': 'text/xml' },
    responseType: 'text',
    timeout: REQUEST_TIMEOUT_MS,
    adapter: platform.nativeHttpAdapter,
  })
  return fromXml(reply.data)
}

/** Builds the request that opens the payment app to pay for an order. */
export function paymentRequest({ prepay_id = '', nonce_str = '' }: Fields): PaymentRequest {
  const { appid, mch_id, mch_key } = paymentMerchant
  const request = {
    partnerid: mch_id,
    prepayid: prepay_id,
    noncestr: nonce_str,
    timestamp: String(Math.round(Date.now() / 1000)),
  }
  // The signature also covers `appid` and `package`, which `platform.weChat` passes to the payment app separately.
  const { sign } = addSignature({ ...request, appid, package: 'Sign=WXPay' }, mch_key)
  return { ...request, sign }
}

/** Adds a signature. Never log or show the signed text: it contains the merchant's key. */
export function addSignature<F extends Fields>(fields: F, key: string): F & { sign: string } {
  const pairs = Object.keys(fields)
    .sort()
    .map((name) => `${name}=${fields[name]}`)
  const digest = md5(utf8ToBytes([...pairs, `key=${key}`].join('&')))
  return { ...fields, sign: bytesToHex(digest).toUpperCase() }
}

function toXml(fields: Fields): string {
  const xml = document.implementation.createDocument(null, 'xml')
  for (const [name, value] of Object.entries(fields)) {
    const element = xml.createElement(name)
    element.textContent = value
    xml.documentElement.append(element)
  }
  return new XMLSerializer().serializeToString(xml)
}

function fromXml(text: string): Fields {
  const { documentElement: root } = new DOMParser().parseFromString(text, 'text/xml')
  return Object.fromEntries([...root.children].map(({ tagName, textContent }) => [tagName, textContent ?? '']))
}

async function fetchPublicIp(url: string): Promise<string> {
  const { data } = await axios.get<string>(url, {
    responseType: 'text',
    timeout: REQUEST_TIMEOUT_MS,
    adapter: platform.nativeHttpAdapter,
  })
  const text = data.trim()
  if (!/^[\d.]+$|^[\da-f:]+$/i.test(text)) throw new Error('no public address')
  return text
}
