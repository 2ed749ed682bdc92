import { withTimeLimit } from '../controller/time_limit'
import { LostAnswer } from './api_result'

/** How long `find` may take: on a dead line the user has waited long enough for the answer itself. */
const LONGEST_SEARCH_MS = 10_000

/**
 * Changes something at the back end. When the answer is lost, `find` looks whether it is done all the same, and gives
 * what the answer would have been; when it finds nothing, or nobody can say, this fails with the loss.
 *
 *   sendOrFind(() => service.cancel(id), async () => cancelledOne(await service.fetchDetail(id)))
 */
export async function sendOrFind<Answer>(
  send: () => Promise<Answer>,
  find: () => Promise<Answer | undefined>,
): Promise<Answer> {
  try {
    return await send()
  } catch (error) {
    if (!(error instanceof LostAnswer)) throw error
    const found = await withTimeLimit(find(), LONGEST_SEARCH_MS).catch(() => undefined)
    if (found === undefined) throw error
    return found
  }
}
