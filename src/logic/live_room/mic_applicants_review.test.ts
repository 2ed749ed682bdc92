import { expect, test } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { toasts } from '../../lib_base/testing/toasts'
import { LiveRoomMicApplicant } from '../../model/live_room/session/live_room_realtime_records'
import type { LiveRoomApplicants } from './live_room'
import { MicApplicantsReview, type SeatOffer } from './mic_applicants_review'
import { FakeRoom } from './room/fake_room'

const appliedAt = 1_700_000_000_000
const applicant = (userId: string) =>
  LiveRoomMicApplicant.fromJson({ userId, applyId: `apply ${userId}`, appliedAt })

/** Two wait for the two seats that are free. What the back end says to each decision, the test says. */
function open({ preferredSeatIndex }: { preferredSeatIndex?: number } = {}) {
  const seats = [1, 2, 3].map((seatIndex) => ({ seatIndex, status: seatIndex === 2 ? 'occupied' : 'idle' }))
  const fake = new FakeRoom({ room: { roomId: 'a', seats } })
  const clock = new FakeClock()
  const openedAt = clock.now()
  const decided: string[] = []
  let waiting = [applicant('ann'), applicant('bo')]
  const leave = (id: string) => {
    waiting = waiting.filter(({ userId }) => userId !== id)
  }
  const refusals: string[] = []
  const decide = async (what: string, { userId }: LiveRoomMicApplicant) => {
    decided.push(`${what} ${userId}`)
    await Promise.resolve()
    const lastErrorMessage = refusals.shift() ?? ''
    fake.changed({ lastErrorMessage })
    if (lastErrorMessage === '') leave(userId)
    return lastErrorMessage === ''
  }
  const applicants: LiveRoomApplicants = {
    get pending() {
      return waiting
    },
    markViewed: () => {},
    isReviewing: () => false,
    suggestedSeatIndex: () => 3,
    approve: (who, seatIndex) => decide(`${seatIndex}:`, who),
    reject: (who, reason) => decide(reason, who),
    refreshRoom: async (reason) => {
      decided.push(reason)
      return true
    },
  }
  const offers: string[] = []
  const choose = { seat: async ({ seats: [seat] }: SeatOffer) => seat?.seatIndex }
  const review = new MicApplicantsReview({
    room: {
      applicants,
      get currentAudioRoom() {
        return fake.currentAudioRoom
      },
      get state() {
        return fake.state
      },
      roomNow: () => appliedAt + clock.now() - openedAt,
    },
    preferredSeatIndex,
    chooseSeat: (offer) => {
      offers.push(`${offer.seats.map(({ seatIndex }) => seatIndex)} from ${offer.initialSeatIndex}`)
      return choose.seat(offer)
    },
    askReason: async () => ' 下次 ',
    clock,
  })
  return {
    review,
    decided,
    refusals,
    offers,
    choose,
    clock,
    leave,
  }
}

test('a taken seat leads to one more choice, without that seat', async () => {
  const { review, decided, refusals, offers } = open({ preferredSeatIndex: 1 })
  refusals.push('麦位已被占用')
  await review.approve(review.pending[0]!)
  expect(offers).toEqual(['1,3 from 1', '3 from 1'])
  expect(decided).toEqual(['1: ann', 'mic_seat_conflict_retry', '3: ann'])
  expect(toasts).toEqual(['已抱Ta上麦'])

  refusals.push('麦位已满', '麦位已满')
  await review.approve(review.pending[0]!)
  expect([decided.length, review.pending.length]).toEqual([6, 1])
  refusals.push('权限不足')
  await review.approve(review.pending[0]!)
  expect(decided).toHaveLength(7)
  review.close()
})

test('nobody is asked for anew who has gone, nor after the sheet has closed', async () => {
  const { review, decided, refusals, leave, choose } = open()
  refusals.push('麦位已被占用')
  const [ann, bo] = review.pending
  const isDone = review.approve(ann!)
  leave('ann')
  await isDone
  expect(decided).toEqual(['1: ann', 'mic_seat_conflict_retry'])
  choose.seat = async () => {
    review.close()
    return 1
  }
  await review.approve(bo!)
  expect([decided.length, toasts]).toEqual([2, []])
})

test('one decision at a time', async () => {
  const { review, decided, choose } = open()
  const [ann, bo] = review.pending
  let pick = (_?: number) => {}
  choose.seat = () => new Promise((done) => (pick = done))
  const approved = review.approve(ann!)
  expect([ann!, bo!].map((who) => review.isBusy(who))).toEqual([true, false])
  await review.approve(bo!)
  // While a seat is being looked for, others may be sent away.
  await review.reject(bo!)
  pick()
  await approved
  expect([decided, toasts, review.isBusy(ann!)]).toEqual([['下次 bo'], ['已拒绝上麦申请'], false])
  review.close()
})

test('late applications can be cleared, and what came of it is told', async () => {
  const { review, decided, refusals, clock } = open()
  expect(review.hasLate).toBe(false)
  await review.clearLate()
  await clock.pass(120_000)
  expect(review.hasLate).toBe(true)
  refusals.push('', '服务开小差了')
  const cleared = review.clearLate()
  expect([review.isClearing, review.pending.every((who) => review.isBusy(who))]).toEqual([true, true])
  await review.refreshLate()
  await cleared
  await review.refreshLate()
  expect(decided).toEqual(['申请已超时 ann', '申请已超时 bo', 'mic_apply_timeout_sync'])
  expect(toasts).toEqual(['暂无过期申请', '已清理1个，1个清理失败', '已刷新申请状态'])
  review.close()
})
