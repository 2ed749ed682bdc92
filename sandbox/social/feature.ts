/*
 * Answers requests about follows, the blacklist, visits and the search for people. Follows and
 * visits are both ties with a direction, so their lists share one paging helper, which finds the
 * person at the other end and adds what is particular to the list. Blocking ties the services
 * together: it ends follows both ways, and a block on either side refuses a new follow. Search
 * goes its own way, over accounts instead of ties.
 */
import { type Account, Accounts } from '../accounts/accounts'
import { ApiError, type UserCall } from '../core/api'
import { localTime } from '../core/local_time'
import { numberedPage } from '../core/pages'
import type { Sandbox } from '../core/sandbox'
import { Blacklist } from '../im/blacklist'
import { Follows } from './follows'
import type { Tie } from './ties'
import { Visits } from './visits'

export function install(sandbox: Sandbox): void {
  const { api } = sandbox
  const accounts = sandbox.service(Accounts)
  const blacklist = sandbox.service(Blacklist)
  const follows = sandbox.service(Follows)
  const visits = sandbox.service(Visits)

  // Takes the other user's id from the path. An unknown id and the user's own get the same 404, so
  // nobody can follow or block themselves.
  const someoneElse = ({ params: { userId: other = '' }, userId }: UserCall): string => {
    if (!accounts.find(other) || other === userId) throw new ApiError(404, '用户不存在')
    return other
  }

  const personOf = (userId: string) => {
    const { nickname, avatar, avatarFrameSnapshot } = accounts.profile(userId)
    return { userId, nickname, avatarUrl: avatar, avatarFrameUrl: avatarFrameSnapshot }
  }

  /** Ties of the user who asks, each with whoever is at its other end. */
  const page = (
    { query, userId }: UserCall,
    ties: readonly Tie[],
    show: (tie: Tie, other: string) => object,
  ) => {
    const { items, hasMore, ...rest } = numberedPage(ties, query.page, query.pageSize)
    const records = items.map((tie) => {
      // The same code serves both directions: for Bo, the tie from Ann to Bo gives Ann, and the
      // tie from Bo to Cy gives Cy.
      const other = tie.from === userId ? tie.to : tie.from
      return { id: `${tie.from}-${tie.to}`, user: personOf(other), ...show(tie, other) }
    })
    return { ...rest, noMore: !hasMore, records }
  }

  // The asking user's own follow is looked up for each record, so in the list of followers it
  // tells who is followed back.
  const followPage = (call: UserCall, ties: readonly Tie[]) =>
    page(call, ties, ({ time }, other) => ({
      followedAt: localTime(time),
      following: follows.has(call.userId, other),
      canFollow: isSomebody(accounts.find(other)),
    }))
  api.user('GET', '/api/v1/social/follows/following', (call) => followPage(call, follows.from(call.userId)))
  api.user('GET', '/api/v1/social/follows/followers', (call) => followPage(call, follows.to(call.userId)))
  api.user('GET', '/api/v1/social/follows/summary', ({ userId }) => ({
    followingTotal: follows.from(userId).length,
    followerTotal: follows.to(userId).length,
  }))
  api.user('POST', '/api/v1/social/follows/:userId', (call) => {
    const other = someoneElse(call)
    // A closed account can still be found by its id, so having a profile is checked apart from
    // existing. The two blacklist checks differ in direction, and each gives its own message.
    if (!isSomebody(accounts.find(other))) throw new ApiError(404, '对方已注销，无法关注')
    if (blacklist.has(call.userId, other)) throw new ApiError(403, '请先解除拉黑')
    if (blacklist.has(other, call.userId)) throw new ApiError(403, '暂时无法关注对方')
    // Setting a tie again would renew its time and announce it once more, so following twice
    // leaves the first follow as it was.
    if (!follows.has(call.userId, other)) follows.set(call.userId, other)
  })
  // No account is looked up here, so somebody whose account is closed can be unfollowed too.
  api.user('DELETE', '/api/v1/social/follows/:userId', ({ params, userId }) =>
    follows.delete(userId, params.userId ?? ''),
  )

  /** The latest first. */
  api.user('GET', '/api/v1/social/blacklist', ({ userId }) => ({
    items: blacklist
      .of(userId)
      .toReversed()
      .map((other) => {
        // Should the account not be found, the entry still carries its id, so it can be unblocked.
        const { nickname, avatar, gender } = accounts.find(other) ?? {}
        return { userId: other, nickname, avatar, gender }
      }),
  }))
  /** Blocks somebody. Neither of the two goes on following the other. */
  api.user('POST', '/api/v1/social/blacklist/:userId', (call) => {
    const other = someoneElse(call)
    blacklist.set(call.userId, other, true)
    follows.delete(call.userId, other)
    follows.delete(other, call.userId)
  })
  // Lifts the block only; the follows that blocking ended don't come back.
  api.user('DELETE', '/api/v1/social/blacklist/:userId', ({ params, userId }) =>
    blacklist.set(userId, params.userId ?? '', false),
  )

  const visitPage = (call: UserCall, ties: readonly Tie[]) =>
    page(call, ties, ({ time }) => ({ visitTime: localTime(time) }))
  api.user('GET', '/api/v1/social/visit-records/viewed', (call) => visitPage(call, visits.from(call.userId)))
  api.user('GET', '/api/v1/social/visit-records/visitors', (call) => visitPage(call, visits.to(call.userId)))
  api.user('GET', '/api/v1/social/visit-records/summary', ({ userId }) => ({
    viewedTotal: visits.from(userId).length,
    visitorTotal: visits.to(userId).length,
  }))

  api.user('GET', '/api/v1/search/users', ({ query }) => {
    const found = findPeople(accounts, query.keyword ?? '')
    const { items, hasMore, ...rest } = numberedPage(found, query.page, query.pageSize)
    return { ...rest, records: items.map(({ userId }) => personOf(userId)) }
  })
}

/** Whether an account has a profile: newcomers have none yet, and closed accounts none any more. */
const isSomebody = (account: Account | undefined) => account?.needCompleteProfile === false

/** The user with this id, and then those whose names contain the word. */
function findPeople(accounts: Accounts, keyword: string): readonly Account[] {
  // Ids are compared with the lowercased word as well, not just names.
  const word = keyword.trim().toLowerCase()
  if (word === '') return []
  const meant = accounts.find(word)
  // Whoever was found by id may also have the word in their name, and would otherwise be listed
  // twice.
  const named = accounts.withWord(word).filter((account) => account !== meant)
  // Newcomers without a profile and closed accounts drop out last, even when the id matches
  // exactly.
  return [...(meant ? [meant] : []), ...named].filter(isSomebody)
}
