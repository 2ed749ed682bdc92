/*
 * Messages built by hand go through one shared stream into a coordinator that is registered anew
 * for each test, and the tests compare the events and toasts that come out. A new coordinator
 * remembers no notices, so no test depends on what another one sent.
 */
import { beforeEach, expect, test } from 'vitest'
import { registry } from '../../lib_base/controller/registry'
import { toasts } from '../../lib_base/testing/toasts'
import { EventStream } from '../../lib_base/util/event_stream'
import { imSystemUserId } from '../../model/im/im_identifiers'
import type { ImMessage } from '../../platform/im/im_message'
import { InviteOrderImNotificationCoordinator } from './invite_order_im_notification_coordinator'

const messageStream = new EventStream<ImMessage>()
let heard: object[] = []
let last = 0

/**
 * Without a uid each call takes the next number, so the notice counts as new; pass the same uid
 * twice to send a repeat.
 */
function send(fields: object, { uid = `${++last}`, from = imSystemUserId } = {}): void {
  const message = { messageType: 'nativeCustom', messageIdentifier: 'KQ:SysNotify', fields }
  messageStream.emit({ ...message, messageUId: uid, senderUserId: from } as unknown as ImMessage)
}
const bid = (inviteOrderId: unknown) => ({ bizType: 'INVITE_ORDER_BID_CREATED', extra: { inviteOrderId } })

beforeEach(() => {
  heard = []
  registry.delete(InviteOrderImNotificationCoordinator)
  const coordinator = new InviteOrderImNotificationCoordinator({ messageStream })
  registry.put(InviteOrderImNotificationCoordinator, coordinator).events.listen((event) => heard.push(event))
  return () => registry.delete(InviteOrderImNotificationCoordinator)
})

test('a bid is told of, and a choice also to the user', () => {
  send(bid(' 7 '))
  expect(toasts).toEqual([])
  const chosen = { bizType: ' INVITE_ORDER_BID_SELECTED ', extra: '{"inviteOrderId":7,"serviceOrderId":"9"}' }
  send({ ...chosen, content: ' 你被选中了 ' })
  // Without content the preview falls back to the general text, so this second choice still shows
  // a toast.
  send(chosen)
  expect(toasts).toEqual(['你被选中了', '[系统通知]'])
  const event = { type: 'bidSelected', inviteOrderId: '7', serviceOrderId: '9' }
  expect(heard).toEqual([{ type: 'bidCreated', inviteOrderId: '7', serviceOrderId: '' }, event, event])
})

test('what is about no order, about something else, or from anybody else is passed over', () => {
  send(bid(' '))
  send({ ...bid('7'), bizType: 'invite_order_bid_created' })
  send(bid('7'), { from: 'a stranger' })
  expect(heard).toEqual([])
})

test('the same notice counts once, until many others have come', () => {
  const count = (uid: string) => {
    send(bid('7'), { uid })
    return heard.length
  }
  expect([count('a'), count('a')]).toEqual([1, 1])
  // After 'a' one id is known, so the 201st other finds 201, more than 200, and clears them all.
  // 'a' is then new again: 1 + 201 + 1 = 203 events.
  for (let other = 1; other <= 201; other++) send(bid('7'))
  expect(count('a')).toBe(203)
})
