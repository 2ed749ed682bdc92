import { logger } from '../../lib_base/log/x_log'
import { ImGiftCustomMessage } from '../../model/im/im_gift_custom_message'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import type { ImPersistence, ImSdk } from '../../platform/im/im_sdk'

/** In the order of registration; the names stand in the log. */
const nativeMessages: readonly (readonly [identifier: string, name: string, ImPersistence])[] = [
  [ImMessageIdentifier.gift, 'Gift', 'counted'],
  [ImMessageIdentifier.callSummary, 'CallSummary', 'counted'],
  [ImMessageIdentifier.callSignal, 'CallSignal', 'none'],
  [ImMessageIdentifier.logUploadCommand, 'LogUploadCommand', 'none'],
  [ImMessageIdentifier.sysNotify, 'SysNotify', 'counted'],
  [ImMessageIdentifier.liveRoomEvent, 'LiveRoomEvent', 'none'],
]

/** Makes a new engine know the app's own messages. One that it refuses is logged and left out. */
export async function registerCustomMessages(engine: ImSdk): Promise<void> {
  await engine.registerCustomMessage(ImMessageIdentifier.gift, ImGiftCustomMessage)
  for (const [identifier, name, persistence] of nativeMessages) {
    const code = await engine.registerNativeCustomMessage(identifier, persistence)
    if (code !== 0) logger.warning(`IM SDK ${name} native custom 注册失败: code=${code}`)
  }
}
