/*
 * Multiplies a sandbox's people and what belongs to them. Each turn first creates a new account
 * for every resident, then copies companions, skills, posts and rooms, exchanging old user ids for
 * new ones through that turn's map. The accounts have to come first, since everything after them
 * looks up its owner there.
 */
import { Accounts } from '../../sandbox/accounts/accounts'
import { residentIds } from '../../sandbox/accounts/people'
import { Companions } from '../../sandbox/companions/companions'
import type { Sandbox } from '../../sandbox/core/sandbox'
import { Posts } from '../../sandbox/posts/posts'
import { Rooms } from '../../sandbox/rooms/rooms'

/** Makes a town so many times as large: as many more people like those who live there, with offers, posts and rooms. */
export function fillTown(sandbox: Sandbox, times: number, wait = () => {}): void {
  const accounts = sandbox.service(Accounts)
  const companions = sandbox.service(Companions)
  const posts = sandbox.service(Posts)
  const rooms = sandbox.service(Rooms)
  const residents = residentIds(accounts)
  // Read once, before the first turn, as the models that each turn copies.
  const samples = { posts: posts.all(), rooms: rooms.all() }

  const settleAnother = (turn: number) => {
    const others = new Map(
      residents.map((id) => {
        const { nickname = '', ...person } = accounts.find(id) ?? {}
        return [id, accounts.create({ ...person, nickname: `${nickname}${turn}`, mobile: '' }).userId]
      }),
    )
    // An id that is not among the residents becomes an empty string.
    const otherOf = (userId: string) => others.get(userId) ?? ''
    for (const [id, userId] of others) {
      const companion = companions.find(id)
      if (!companion) continue
      // Skill ids contain their owner's id: '7-canyon' of user '7' becomes '52-canyon' for user
      // '52'. The companion's list and the skills use the same function, so they keep matching.
      const idOf = (skillId: string) => skillId.replace(id, userId)
      const companionSkillIds = companion.companionSkillIds.map(idOf)
      companions.set({ ...companion, userId, companionSkillIds })
      for (const skill of companions.skillsOf(id))
        companions.setSkill({ ...skill, id: idOf(skill.id), userId, orderCount: skill.orderCount + turn })
    }
    for (const { id: _, ...post } of samples.posts) {
      wait()
      posts.publish({ ...post, authorUserId: otherOf(post.authorUserId) })
    }
    for (const { id: _, ...room } of samples.rooms) {
      rooms.add({
        ...room,
        ownerUserId: otherOf(room.ownerUserId),
        heat: room.heat + turn,
        seats: room.seats.map((seat) => ({ ...seat, userId: otherOf(seat.userId) })),
        members: room.members.map((member) => ({ ...member, userId: otherOf(member.userId) })),
      })
    }
  }
  sandbox.world.transaction(() => {
    // The town already there counts as one: `times` 3 runs turns 1 and 2, and 1 adds nothing.
    for (let turn = 1; turn < times; turn++) settleAnother(turn)
  })
}
