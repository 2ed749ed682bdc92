import type { Lifetime } from '../../lib_base/controller/lifetime'
import { EventStream } from '../../lib_base/util/event_stream'

export interface BlockChange {
  readonly userId: string
  readonly isBlocked: boolean
}

/** Whom the user has just blocked, or no longer blocks, on whichever page that was. */
export const blockChanges = new EventStream<BlockChange>()

/** For what shows others: the user doesn't want to see them any more. */
export const whenBlocked = (
  owner: Pick<Lifetime, 'listen'>,
  leaveOut: (userId: string) => void,
): (() => void) =>
  owner.listen(blockChanges, ({ userId, isBlocked }) => {
    if (isBlocked) leaveOut(userId)
  })
