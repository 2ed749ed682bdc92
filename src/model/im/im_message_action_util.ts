import { readEncodedMap, readOptionalText, readText } from '../../lib_base/util/record_reader'
import type { ImMessage } from '../../platform/im/im_message'
import { sysNotifyMessageContentForMessage } from './im_custom_messages'
import { ImSysNotifyButton } from './im_sys_notify_message_content'

/** The order that a message of the back end tells news of; none for any other message. */
export function orderIdOfNotice(message: ImMessage): string | undefined {
  const extra =
    message.messageType === 'text'
      ? readEncodedMap(message.extra)
      : sysNotifyMessageContentForMessage(message)?.extra
  return readText(extra?.bizType) === 'ORDER_STATUS' ? readOptionalText(extra?.serviceOrderId) : undefined
}

/** The way to the order that a text message tells news of. Not every message has one. */
export function orderStatusActionButtonForMessage(message: ImMessage): ImSysNotifyButton | undefined {
  const orderId = orderIdOfNotice(message)
  const route = routeFor(message.messageType === 'text' ? message.text : '')
  if (!orderId || !route) return undefined
  return new ImSysNotifyButton({
    text: '查看详情',
    path: `${route}?serviceOrderId=${encodeURIComponent(orderId)}`,
  })
}

function routeFor(text: string): string | undefined {
  if (text.includes('确认完成') && text.includes('申请退款')) return '/orders/detail'
  return text.includes('退款') ? '/orders/refund/detail' : undefined
}
