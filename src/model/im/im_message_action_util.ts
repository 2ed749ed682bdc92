import { readEncodedMap, readText } from '../../lib_base/util/record_reader'
import type { ImMessage } from '../../platform/im/im_message'
import { ImSysNotifyButton } from './im_sys_notify_message_content'

/** The way to the order that a text message tells news of; none for any other message. */
export function orderStatusActionButtonForMessage(message: ImMessage): ImSysNotifyButton | undefined {
  if (message.messageType !== 'text') return undefined
  const extra = readEncodedMap(message.extra)
  const orderId = readText(extra?.serviceOrderId)
  const route = routeFor(message.text)
  if (readText(extra?.bizType) !== 'ORDER_STATUS' || orderId === '' || !route) return undefined
  return new ImSysNotifyButton({
    text: '查看详情',
    path: `${route}?serviceOrderId=${encodeURIComponent(orderId)}`,
  })
}

function routeFor(text: string): string | undefined {
  if (text.includes('确认完成') && text.includes('申请退款')) return '/orders/detail'
  return text.includes('退款') ? '/orders/refund/detail' : undefined
}
