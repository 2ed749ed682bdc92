import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { EventStream } from '../../lib_base/util/event_stream'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { sysNotifyMessageContentForMessage } from '../../model/im/im_custom_messages'
import { messageStableId } from '../../model/im/im_message_util'
import type { ImMessage } from '../../platform/im/im_message'
import { ImSessionManager } from '../im/im_session_manager'

/** A companion has bid, or one of them was chosen. */
export type InviteOrderRealtimeEventType = 'bidCreated' | 'bidSelected'

export interface InviteOrderRealtimeEvent {
  readonly type: InviteOrderRealtimeEventType
  readonly inviteOrderId: string
  /** The order that the choice made; empty before. */
  readonly serviceOrderId: string
}

const types: ReadonlyMap<string, InviteOrderRealtimeEventType> = new Map([
  ['INVITE_ORDER_BID_CREATED', 'bidCreated'],
  ['INVITE_ORDER_BID_SELECTED', 'bidSelected'],
])

/** How many notices are remembered; with more, all are forgotten at once. */
const MOST_KNOWN = 200

/** Tells the open pages what the back end's notices say of invite orders, each once. */
export class InviteOrderImNotificationCoordinator extends Lifetime {
  readonly events = new EventStream<InviteOrderRealtimeEvent>()
  readonly #im: Pick<ImSessionManager, 'messageStream'>
  readonly #known = new Set<string>()

  constructor(im: Pick<ImSessionManager, 'messageStream'> = registry.find(ImSessionManager)) {
    super()
    this.#im = im
  }

  /** The registry calls it when it takes the coordinator in. */
  open(): void {
    this.listen(this.#im.messageStream, (message) => this.#read(message))
  }

  #read(message: ImMessage): void {
    const notice = sysNotifyMessageContentForMessage(message)
    const type = notice && types.get(notice.bizType)
    if (!type || notice.inviteOrderId === '' || !this.#isNew(message)) return
    if (type === 'bidSelected') AppToast.show(notice.previewText)
    const { inviteOrderId, serviceOrderId } = notice
    this.events.emit({ type, inviteOrderId, serviceOrderId })
  }

  #isNew(message: ImMessage): boolean {
    const id = messageStableId(message)
    if (this.#known.size > MOST_KNOWN) this.#known.clear()
    const isNew = !this.#known.has(id)
    this.#known.add(id)
    return isNew
  }
}
