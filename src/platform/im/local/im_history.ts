import { logger } from '../../../lib_base/log/x_log'
import type { ImConversationId } from '../im_conversation'
import type { ImMessage } from '../im_message'
import type { ImServedMessage } from './im_arrivals'
import type { ImLink } from './im_link'
import type { ImStore } from './im_store'

const remoteLimitMs = 10_000

/**
 * A page of a conversation, the newest first. Where it reaches further back than this device's own history and a
 * link is given, the service is asked for what is missing.
 */
export async function readHistory(
  store: ImStore,
  link: ImLink | undefined,
  id: ImConversationId,
  before: number,
  count: number,
): Promise<readonly ImMessage[]> {
  const page = await store.page(id, before, count)
  const oldest = page.length < count ? 0 : (page.at(-1)?.sentTime ?? 0)
  if (!link?.isOpen || oldest >= (await store.completeFrom(id))) return page

  const { targetId } = id
  const answer = await link.ask('history', { targetId, before, count }, remoteLimitMs)
  if (answer.code !== 0) return page
  const history = answer.messages as readonly ImServedMessage[]
  try {
    await store.addHistory(id, history, history.length < count ? 0 : (history.at(-1)?.sentTime ?? 0))
    return await store.page(id, before, count)
  } catch (error) {
    // The device may be full. What is only here are messages that the service doesn't have.
    logger.warning(`IM 历史消息存储失败: ${error}`)
    const unsent = page.filter(({ messageUId }) => !messageUId)
    return [...history, ...unsent].sort((a, b) => (b.sentTime ?? 0) - (a.sentTime ?? 0)).slice(0, count)
  }
}
