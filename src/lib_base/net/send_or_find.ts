import type { Clock } from '../../platform/clock/clock'
import { withTimeLimit } from '../controller/time_limit'
import { LostAnswer } from './api_result'

/**
 * Waits for a look at how things stand after a failure, but not long: on a dead line the user has waited long enough
 * for the answer itself. Fails when it takes longer; the look goes on.
 */
export const briefly = <T>(look: Promise<T>, clock?: Pick<Clock, 'after'>): Promise<T> =>
  withTimeLimit(look, 10_000, clock)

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
    const found = await briefly(find()).catch(() => undefined)
    if (found === undefined) throw error
    return found
  }
}
