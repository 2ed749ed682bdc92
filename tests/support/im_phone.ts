import { ImEventQueue } from '../../src/manager/im/im_event_queue'
import type { ImReceivedMessage } from '../../src/model/im/im_session'
import { systemClock } from '../../src/platform/clock/clock'
import { fileStore } from '../../src/platform/files/browser_file_store'
import { ImEngine } from '../../src/platform/im/engine/im_engine'
import type { ImMessage } from '../../src/platform/im/im_message'
import type { CreateImSdk } from '../../src/platform/im/im_sdk'
import { createLocalImSdk } from '../../src/platform/im/local/local_im_sdk'
import { RongcloudTransport } from '../../src/platform/im/rongcloud/rongcloud_transport'
import { RongcloudImSdkGateway } from '../../src/service/im/im_sdk_gateway'
import { fakeRongcloud } from './rongcloud/fake_rongcloud'

const deviceId = localStorage.getItem('device') ?? crypto.randomUUID()
localStorage.setItem('device', deviceId)
const kit = fakeRongcloud({
  storage: localStorage,
  deviceId,
  openSocket: (server = location.origin) => new WebSocket(`${server.replace(/^http/, 'ws')}/rongcloud`),
  clock: systemClock,
})

const ways = {
  sandbox: createLocalImSdk,
  rongcloud: ((appKey, options = {}) =>
    ImEngine.create(appKey, options.userId, (token, owner, kinds) => {
      const loadKit = async () => kit
      return new RongcloudTransport(token, owner, kinds, { ...options, appKey, loadKit })
    })) satisfies CreateImSdk,
}
export type ImWay = keyof typeof ways

/** Set by the test before this runs. */
declare const way: ImWay

/** Runs in a page: the app's IM gateway in the hands of a test. */
const gateway = new RongcloudImSdkGateway({ createSdk: ways[way] })
const received: ImReceivedMessage[] = []
const statuses: unknown[] = []
const entries: unknown[] = []
/** How long the listener keeps the page busy with each message, and the most it got before the page came to itself. */
const work = { ms: 0, now: 0, most: 0 }
const { port1, port2 } = new MessageChannel()
port1.onmessage = () => {
  work.now = 0
}
function hear(message: ImReceivedMessage): void {
  for (const end = performance.now() + work.ms; performance.now() < end; );
  if (work.now++ === 0) port2.postMessage('')
  work.most = Math.max(work.most, work.now)
  received.push(message)
}
// Messages go through a queue, as in the app's session.
const events = new ImEventQueue(systemClock)
gateway.registerListeners({
  onMessageReceived: (message) => events.add(() => hear(message)),
  onConnectionStatusChanged: (status) => statuses.push(status),
  onChatRoomEntriesChanged: (...change) => entries.push(change),
})

/** Tells how a send ended. */
async function send(message: ImMessage | undefined): Promise<{ code?: number; message?: ImMessage }> {
  if (!message) throw new Error('the message was not made')
  let outcome = {}
  await gateway.sendMessage(
    message,
    () => {},
    (code, sent) => {
      outcome = { code, message: sent }
    },
  )
  return outcome
}

const im = { gateway, work, received, statuses, entries, send, fileStore }
export type ImPhone = typeof im
Object.assign(window, { im })
