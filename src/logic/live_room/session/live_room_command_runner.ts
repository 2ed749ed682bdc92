import { withTimeLimit } from '../../../lib_base/controller/time_limit'
import { logger } from '../../../lib_base/log/x_log'
import { LostAnswer } from '../../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import type {
  LiveRoomCommandResp,
  LiveRoomRtcTokenPayload,
} from '../../../model/live_room/session/live_room_replies'
import { isReplyOvertaken } from '../../../model/live_room/session/live_room_reply_merge'
import type {
  LiveRoomSessionState,
  LiveRoomSessionStateChanges,
} from '../../../model/live_room/session/live_room_session_state'
import type { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import type { LiveRoomSessionCore } from './live_room_session_core'
import { LiveRoomSessionReducer } from './live_room_session_reducer'
import type { LiveRoomSessionSnapshots } from './live_room_session_snapshots'

/** How long a command without an answer waits for a look at the room, which tells whether it was done. */
const lookLimitMs = 5_000

export const notReady = '当前房间会话尚未准备好'

export interface CommandRun {
  /** As the log calls it. */
  readonly action: string
  /** What the user reads when the back end gives no reason. */
  readonly failure: string
  readonly request: (api: LiveRoomApiGateway, roomId: string) => Promise<LiveRoomCommandResp>
  /** What changes besides, now that the answer is there. */
  readonly onSuccess?: (state: LiveRoomSessionState) => LiveRoomSessionStateChanges
  /** Whether the room shows that it has been done, for when the answer is lost. */
  readonly isDone?: (state: LiveRoomSessionState) => boolean
  readonly onFailure?: (state: LiveRoomSessionState) => LiveRoomSessionStateChanges
}

/** Asks the back end to change the room, and keeps what comes of it in the session's state. */
export class LiveRoomCommandRunner {
  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly snapshots: LiveRoomSessionSnapshots,
    private readonly api: LiveRoomApiGateway | undefined,
    private readonly onRtcGrant: (token: LiveRoomRtcTokenPayload) => void,
  ) {}

  async run({
    action,
    failure,
    request,
    onSuccess,
    isDone,
    onFailure,
  }: CommandRun): Promise<LiveRoomSessionState> {
    const { core } = this
    const { snapshot, stay } = core
    const { api } = this
    if (!snapshot) return this.#refuse(action)
    const about = `roomId=${snapshot.roomId}`
    if (!api) {
      logger.info(`语音厅${action}已忽略: ${about} hasApiService=false`)
      return core.state
    }
    logger.info(`语音厅${action}开始: ${about}`)
    try {
      const reply = await request(api, snapshot.roomId)
      if (stay.isCurrent) this.#apply(reply, onSuccess)
      logger.info(`语音厅${action}${stay.isCurrent ? '成功' : '结果已过期'}: ${about}`)
    } catch (error) {
      const hasArrived = error instanceof LostAnswer && isDone && (await this.#look()) && isDone(core.state)
      if (hasArrived) logger.info(`语音厅${action}成功，但未收到应答: ${about}`)
      else if (stay.isCurrent) {
        logger.error(`语音厅${action}失败: ${about}`, { error })
        core.change({ lastErrorMessage: resolveErrorMessage(error, failure), ...onFailure?.(core.state) })
      } else logger.info(`语音厅${action}异常结果已过期: ${about}`)
    }
    return core.state
  }

  /** True when the room is by now as the back end has it. */
  async #look(): Promise<boolean> {
    const { core, snapshots } = this
    // What this phone has shown of its user beforehand must not pass for what the back end has.
    if (core.snapshot) core.change({ snapshot: core.snapshot.copyWith({ selfRevision: '' }) })
    return withTimeLimit(snapshots.fetch('lost_answer'), lookLimitMs, core.clock).catch(() => false)
  }

  #refuse(action: string): LiveRoomSessionState {
    logger.warning(`语音厅${action}已拦截: snapshot 为空`)
    this.core.change({ lastErrorMessage: notReady })
    return this.core.state
  }

  #apply(reply: LiveRoomCommandResp, onSuccess?: CommandRun['onSuccess']): void {
    const { core, snapshots } = this
    snapshots.noteReply()
    const isOvertaken = isReplyOvertaken(reply, core.state.snapshot!)
    const next = LiveRoomSessionReducer.applyCommandResp(core.state, reply, core.clock.now())
    core.state = next.copyWith(onSuccess?.(next) ?? {})
    if (reply.rtcGrant) this.onRtcGrant(reply.rtcGrant)
    if (reply.requiresSnapshotRefresh || isOvertaken) void snapshots.prefetch()
  }
}
