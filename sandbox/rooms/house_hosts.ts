import { Residents } from '../accounts/residents'
import type { Sandbox } from '../core/sandbox'
import { applicantsOf, isModerator, type Room } from './room'
import { Rooms } from './rooms'
import { Seats } from './seats'

/**
 * The hosts who were there from the start let people up, so that one can speak in their rooms although nobody plays
 * them. They leave it to the first moderator who comes with a phone.
 */
export class HouseHosts {
  answerAfterMs = 4_000
  readonly #sandbox: Sandbox

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    sandbox.every(1_000, () => this.answer())
  }

  answer(): void {
    const due = this.#sandbox.now() - this.answerAfterMs
    for (const room of this.#sandbox.service(Rooms).all()) {
      const [applicant] = applicantsOf(room)
      const hasSeat = room.seats.some(({ userId }, at) => at > 0 && userId === '')
      if (!applicant || applicant.application.appliedAt > due || !hasSeat || !this.#isLeftToHost(room))
        continue
      const body = { applicantUserId: applicant.userId }
      this.#sandbox.service(Seats).approve({ roomId: room.id, userId: room.ownerUserId, body })
    }
  }

  #isLeftToHost(room: Room): boolean {
    const moderators = room.members.filter(({ userId }) => isModerator(room, userId))
    return (
      this.#sandbox.service(Residents).isByHabit(room.ownerUserId) &&
      moderators.some(({ userId }) => userId === room.ownerUserId) &&
      moderators.every(({ deviceId }) => deviceId === '')
    )
  }
}
