/*
 * Sends what the user does in a room to the back end: asking for, taking and leaving seats,
 * moderating others, messages and gifts. Seat and moderation commands go through one shared
 * runner, which gets the request, the message for a failure and, for most of them, a check that
 * tells from the session state whether the command has taken effect. Applying and cancelling
 * change the state before the answer and correct it on failure. Messages and gifts go to the back
 * end directly, since their callers need the reply or the error itself. After waiting, shared
 * state is touched only if the stay in the room is still the same.
 */
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import {
  type LiveRoomGiftSendResp,
  LiveRoomMessageSendResp,
  type LiveRoomRtcTokenPayload,
} from '../../../model/live_room/session/live_room_replies'
import type { LiveRoomSessionState } from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomGiftSendReq } from '../../../service/live_room/live_room_requests'
import type { LiveRoomApplication, LiveRoomCommands, LiveRoomSeatTarget } from '../live_room_session'
import { LiveRoomCommandRunner, notReady } from './live_room_command_runner'
import type { LiveRoomSessionCore } from './live_room_session_core'
import { LiveRoomSessionReducer } from './live_room_session_reducer'
import type { LiveRoomSessionServices } from './live_room_session_services'
import type { LiveRoomSessionSnapshots } from './live_room_session_snapshots'

type Command = Promise<LiveRoomSessionState>

/**
 * Looks for the person and not the seat number, so the checks below also notice somebody who ended
 * up on another seat.
 */
const seatOf = ({ snapshot }: LiveRoomSessionState, userId: string) =>
  seatsOf(snapshot?.room).find((seat) => seat.userId === userId)

/** What the user changes in the room through the back end. */
export class LiveRoomSessionCommands implements LiveRoomCommands {
  readonly #runner: LiveRoomCommandRunner

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly snapshots: LiveRoomSessionSnapshots,
    private readonly services: Pick<LiveRoomSessionServices, 'api' | 'permissions'>,
    onRtcGrant: (token: LiveRoomRtcTokenPayload) => void,
  ) {
    this.#runner = new LiveRoomCommandRunner(core, snapshots, services.api, onRtcGrant)
  }

  // The user's own way to a seat

  async applyMic(clientTraceId: string, expectedSeatIndex?: number): Command {
    const { core } = this
    const { snapshot, state } = core
    const action = '申请上麦'
    // Without a snapshot this is passed over on purpose of the next step: the microphone check
    // then reports that the session isn't ready.
    if (snapshot && !state.canApplyMic) {
      logger.info(`语音厅${action}已忽略: roomId=${snapshot.roomId} canApplyMic=false`)
      return state
    }
    if (!(await this.#hasMicrophone(action))) return core.state
    // News of the room may come before the answer, and mustn't bring back what became of the last application.
    const asked = {
      selfMicApplyStatus: 'PENDING',
      selfMicApplyReason: '',
      selfMicApplyNotice: '',
      selfRevision: core.snapshot?.sessionRevision,
    }
    // Reads the snapshot again rather than using the one from above, because news may have
    // replaced it while the user was answering the permission request.
    core.change({
      micApplyState: 'pendingApproval',
      snapshot: core.snapshot?.copyWith(asked),
      lastErrorMessage: '',
    })
    return this.#runner.run({
      action,
      failure: '申请上麦失败',
      request: (api, roomId) => api.applyMic(roomId, { expectedSeatIndex, clientTraceId }),
      onSuccess({ snapshot }) {
        // The application waits, even if the reply doesn't say so.
        const isWaiting = snapshot?.selfSeatIndex === undefined && snapshot?.selfRole === 'audience'
        // If the user already has a seat, nothing is added, so an application granted at once
        // isn't shown as waiting.
        return isWaiting ? { micApplyState: 'pendingApproval' } : {}
      },
      // Approved counts as well, because the application may have been decided before anybody
      // could look.
      isDone: ({ micApplyState }) => ['pendingApproval', 'approved'].includes(micApplyState),
      onFailure: ({ snapshot }) => {
        // This application, or one before, may have arrived all the same.
        void this.snapshots.prefetch()
        // A seat is proof enough that the user got what they asked for, so no failure is shown.
        // Otherwise the status is cleared, as the snapshot would go on saying that an application
        // is pending.
        if (snapshot?.selfSeatIndex !== undefined) return {}
        return { micApplyState: 'failed', snapshot: snapshot?.copyWith({ selfMicApplyStatus: '' }) }
      },
    })
  }

  /** Shows at once, and comes back when the back end refuses. */
  async cancelMicApply(clientTraceId: string): Command {
    const { core } = this
    // Both values are kept from before the change below, since a refusal has to bring them back.
    const { micApplyState } = core.state
    const { selfMicApplyStatus } = core.snapshot ?? {}
    const snapshot = core.snapshot?.copyWith({ selfMicApplyStatus: '' })
    if (snapshot) core.change({ micApplyState: 'idle', snapshot, lastErrorMessage: '' })
    return this.#runner.run({
      action: '取消上麦申请',
      failure: '取消上麦申请失败',
      request: (api, roomId) => api.cancelMicApply(roomId, { clientTraceId }),
      // Any other state will do, approved included: an application that was decided isn't pending
      // any more.
      isDone: ({ micApplyState }) => micApplyState !== 'pendingApproval',
      onFailure: (state) => {
        // The application may be over all the same.
        void this.snapshots.prefetch()
        // Still idle means that nothing newer has been shown. If news made it approved meanwhile,
        // that stays.
        if (state.micApplyState !== 'idle') return {}
        // Only the status is put back, into the snapshot of this moment, so other changes that
        // came during the request survive.
        return { micApplyState, snapshot: state.snapshot?.copyWith({ selfMicApplyStatus }) }
      },
    })
  }

  async upSeat(clientTraceId: string, seatIndex: number): Command {
    const action = '上麦'
    // The check may have waited for the user, so the state is read again for the return value.
    if (!(await this.#hasMicrophone(action))) return this.core.state
    const reason = '用户主动上麦'
    return this.#runner.run({
      action,
      failure: '上麦失败',
      request: (api, roomId) => api.upSeat(roomId, { seatIndex, reason, clientTraceId }),
      // Only the seat that was asked for counts: being on seat 3 after asking for seat 2 isn't
      // success.
      isDone: ({ snapshot }) => snapshot?.selfSeatIndex === seatIndex,
    })
  }

  downSeat({ seatIndex, userId }: LiveRoomSeatTarget, clientTraceId = '', reason = ''): Command {
    return this.#runner.run({
      action: '抱下麦',
      failure: '抱下麦失败',
      request: (api, roomId) => api.downSeat(roomId, { seatIndex, userId, reason, clientTraceId }),
      // True for somebody without a seat, whose index is undefined, and also for somebody who has
      // moved: for seat 3, being found on seat 5 is enough.
      isDone: (state) => seatOf(state, userId)?.seatIndex !== seatIndex,
    })
  }

  // What moderators decide

  approveMicApply(applicant: LiveRoomApplication, clientTraceId: string, seatIndex: number): Command {
    const { userId: applicantUserId, applyId } = applicant
    return this.#runner.run({
      action: '批准上麦',
      failure: '批准上麦失败',
      request: (api, roomId) =>
        api.approveMicApply(roomId, { applicantUserId, applyId, seatIndex, clientTraceId }),
      // Whichever seat the applicant has proves the approval, even if it isn't the one given here.
      isDone: (state) => seatOf(state, applicantUserId) !== undefined,
    })
  }

  rejectMicApply(applicant: LiveRoomApplication, clientTraceId: string, remark: string): Command {
    const { userId: applicantUserId, applyId } = applicant
    return this.#runner.run({
      action: '拒绝上麦',
      failure: '拒绝上麦失败',
      request: (api, roomId) =>
        api.rejectMicApply(roomId, { applicantUserId, applyId, remark, clientTraceId }),
      // Being gone from the list isn't enough, since an approved applicant leaves it too. Only
      // somebody who is neither waiting nor seated counts as rejected.
      isDone: (state) =>
        seatOf(state, applicantUserId) === undefined &&
        !state.snapshot?.pendingMicApplicants.some(({ userId }) => userId === applicantUserId),
    })
  }

  muteSeat({ seatIndex, userId }: LiveRoomSeatTarget): Command {
    return this.#runner.run({
      action: '静音麦位',
      failure: '静音麦位失败',
      request: (api, roomId) => api.muteSeat(roomId, { seatIndex, userId }),
      // Somebody who has left their seat has no status here, so they don't count as muted.
      isDone: (state) => seatOf(state, userId)?.status === 'muted',
    })
  }

  unmuteSeat({ seatIndex, userId }: LiveRoomSeatTarget): Command {
    return this.#runner.run({
      action: '取消麦位静音',
      failure: '取消麦位静音失败',
      request: (api, roomId) => api.unmuteSeat(roomId, { seatIndex, userId }),
      // Requires an occupied seat rather than one that just isn't muted, or else a person without
      // a seat would count as unmuted.
      isDone: (state) => seatOf(state, userId)?.status === 'occupied',
    })
  }

  kickUser(targetUserId: string, clientTraceId: string, reason: string): Command {
    return this.#runner.run({
      action: '踢出用户',
      failure: '踢出房间失败',
      request: (api, roomId) => api.kickUser(roomId, { targetUserId, reason, clientTraceId }),
    })
  }

  blacklistUser(targetUserId: string, clientTraceId: string, reason: string): Command {
    return this.#runner.run({
      action: '加入黑名单',
      failure: '加入黑名单失败',
      request: (api, roomId) => api.blacklistUser(roomId, { targetUserId, reason, clientTraceId }),
    })
  }

  // Words and gifts

  async sendMessage(content: string): Promise<LiveRoomMessageSendResp> {
    const { core } = this
    // The stay is taken before the request, so that afterwards it tells whether the user is still
    // in the room the message was sent to.
    const { snapshot, stay } = core
    const { api } = this.services
    if (!snapshot) {
      core.change({ lastErrorMessage: notReady })
      throw new Error(notReady)
    }
    const about = `roomId=${snapshot.roomId}`
    // Without a back end the message is answered locally, with the user as its sender and an id
    // made from the time: at 5,000 it is local-5000.
    if (!api) {
      logger.info(`语音厅发送公屏消息走本地兜底: ${about}`)
      const sentAtMillis = core.clock.now()
      const { selfUserId: senderUserId } = snapshot
      return LiveRoomMessageSendResp.fromJson({
        eventId: `local-${sentAtMillis}`,
        content,
        senderUserId,
        sentAtMillis,
      })
    }
    logger.info(`语音厅发送公屏消息开始: ${about}`)
    try {
      const reply = await api.sendMessage(snapshot.roomId, content)
      if (stay.isCurrent) core.change({ lastErrorMessage: '' })
      logger.info(`语音厅发送公屏消息成功: ${about} eventId=${reply.eventId}`)
      return reply
    } catch (error) {
      logger.error(`语音厅发送公屏消息失败: ${about}`, { error })
      // The failure is both shown in the state and thrown on. After a change of room it is only
      // thrown, so the new room doesn't show the old one's error.
      if (stay.isCurrent) core.change({ lastErrorMessage: resolveErrorMessage(error, '发送消息失败') })
      throw error
    }
  }

  async sendGift(gift: LiveRoomGiftSendReq): Promise<LiveRoomGiftSendResp> {
    const { core, snapshots } = this
    const { snapshot, stay } = core
    const { api } = this.services
    // Unlike a message, a gift that can't be sent only throws and leaves the state's error message
    // as it is.
    if (!snapshot || !api) throw new Error(notReady)
    const reply = await api.sendGift(snapshot.roomId, gift)
    // The gift has been sent, so the caller still gets the reply, but its changes belong to a room
    // the user has left.
    if (!stay.isCurrent) return reply
    // A reply with neither a patch nor a revision has nothing to apply and leaves the state alone.
    if (reply.hasLightweightPatch || reply.sessionRevision !== '') {
      core.state = LiveRoomSessionReducer.applyGiftSendResp(core.state, reply, core.clock.now())
    }
    // Asked for separately from the patch, so one reply can do both. The gift's caller doesn't
    // wait for the refresh.
    if (reply.requiresSnapshotRefresh) void snapshots.prefetch()
    return reply
  }

  /** False when the user refuses, or isn't in the room any more by then. */
  async #hasMicrophone(action: string): Promise<boolean> {
    const { core } = this
    const { stay, snapshot } = core
    const { permissions } = this.services
    if (!snapshot) {
      logger.warning(`语音厅${action}已拦截: snapshot 为空`)
      core.state = LiveRoomSessionReducer.failed(core.state, notReady, core.clock.now())
      return false
    }
    // Without a permission service nothing is asked, and the state goes through no permission
    // step.
    if (!permissions) return true
    core.change({ micApplyState: 'requestingPermission', lastErrorMessage: '' })
    const permissionResult = await permissions.request('liveRoomAudio')
    const about = `roomId=${snapshot.roomId}`
    // Comes before the change below, so a late answer to the permission request can't overwrite
    // the application state of another stay.
    if (!stay.isCurrent) {
      logger.info(`语音厅麦克风权限结果已过期: ${about}`)
      return false
    }
    const isGranted = permissionResult === 'granted'
    logger.info(`语音厅麦克风权限结果: ${about} permissionResult=${permissionResult} granted=${isGranted}`)
    // A grant only goes back to idle, because the command itself hasn't been sent yet; applying
    // then sets its own waiting state. A refusal ends as rejected, and both callers stop there
    // without a request.
    core.change({
      isMicrophonePermissionGranted: isGranted,
      micApplyState: isGranted ? 'idle' : 'rejected',
      lastErrorMessage: isGranted ? '' : '请开启麦克风权限后再使用',
    })
    return isGranted
  }
}
