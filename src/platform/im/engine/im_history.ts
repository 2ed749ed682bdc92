import { logger } from '../../../lib_base/log/x_log'
import type { ImConversationId } from '../im_conversation'
import type { ImMessage } from '../im_message'
import type { ImStore } from './im_store'
import type { ImTransport } from './im_transport'

const remoteLimitMs = 10_000

/**
 * A page of a conversation, the newest first. Where it reaches further back than this device's own history and a
 * transport is given, the service is asked for what is missing; also where something seems unsent, since the app may
 * have been closed before the answer.
 */
export async function readHistory(
  store: ImStore,
  transport: ImTransport | undefined,
  id: ImConversationId,
  before: number,
  count: number,
): Promise<readonly ImMessage[]> {
  const page = await store.page(id, before, count)
  const oldest = page.length < count ? 0 : (page.at(-1)?.sentTime ?? 0)
  const completeFrom = await store.completeFrom(id)
  const isSent = page.every(({ messageUId }) => messageUId)
  if (!transport?.isOpen || (isSent && oldest >= completeFrom)) return page

  const answer = await transport.history(id, before, count, remoteLimitMs)
  if (!answer) return page
  const { messages, isLast } = answer
  try {
    const reached = isLast ? 0 : (messages.at(-1)?.sentTime ?? 0)
    // After a page from further up there may still be a gap before the complete part.
    const isJoined = before === 0 || before >= completeFrom
    await store.addHistory(id, messages, isJoined ? Math.min(reached, completeFrom) : completeFrom)
    return await store.page(id, before, count)
  } catch (error) {
    // The device may be full. What is only here are messages that the service doesn't have.
    logger.warning(`IM 历史消息存储失败: ${error}`)
    const unsent = page.filter(({ messageUId }) => !messageUId)
    return [...messages, ...unsent].sort((a, b) => (b.sentTime ?? 0) - (a.sentTime ?? 0)).slice(0, count)
  }
}
