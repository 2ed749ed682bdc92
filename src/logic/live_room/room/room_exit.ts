/*
 * Takes the user out of a live room in one of three ways: into a floating window that keeps the
 * room open, out for good, or through an ending that the back end or the host has brought about.
 * Leaving and ending both stop the room's own work, release the claim, let the session leave and
 * drop the window, and a flag for each lets it happen once. While minimized, a holder keeps the
 * room open and an effect keeps the window's data current.
 */
import { untracked } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { EventStream } from '../../../lib_base/util/event_stream'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LiveRoomEntrance } from '../../../manager/live_room/live_room_entrance'
import type { MediaFloatingOverlayService } from '../../../manager/media/media_floating_overlay_service'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import { liveRoomEvents } from '../../../model/live_room/events/live_room_chatroom_event_type'
import type { LiveRoomMiniEntryData } from '../../../model/live_room/live_room_route_args'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import { liveRoomEndings } from '../../../model/live_room/session/live_room_termination'
import type { ActiveLiveRoom } from '../../../service/live_room/active_live_room'
import type { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import type { LiveRoomExit } from '../live_room'
import type {
  LiveRoomContext,
  LiveRoomEventFollower,
  LiveRoomStateChange,
  LiveRoomStateFollower,
} from '../live_room_context'
import type { RoomClaim } from './room_claim'

/** Keeps a room open without a page. */
class FloatingStay extends Lifetime {}

export interface RoomExitParts {
  readonly room: LiveRoomContext & ActiveLiveRoom
  /**
   * Tells this room's floating window from one that shows another room.
   */
  readonly routeScopeId: string
  readonly claim: RoomClaim
  readonly floating: MediaFloatingOverlayService
  readonly isSpeaking: (rtcUserId: string) => boolean
  /** None for a room that only this phone knows. */
  readonly api?: Pick<LiveRoomApiGateway, 'closeMyRoom'>
  /** The room stays open at least as long as the holder. */
  readonly keepOpen: (holder: Lifetime) => void
  /** No page shows the room any more, or another one. */
  readonly leaveScreen: () => void
  /** What the room does by itself ends, before the session leaves. */
  readonly stop: () => void
}

/** The ways out: into the floating window, out of the room, and by the back end's word. */
export class RoomExit extends Lifetime implements LiveRoomExit, LiveRoomStateFollower, LiveRoomEventFollower {
  readonly roomClosedIntents = new EventStream<void>()
  /** The user has left. */
  hasLeft = false
  /** The back end has ended the stay. */
  @reactive accessor hasClosed = false
  /**
   * Set only while the room is minimized. It is reactive, so the constructor's effect starts with
   * it and falls idle when it is cleared.
   */
  @reactive private accessor window: FloatingStay | undefined
  readonly #ending = new UserAction(this, { fallback: '关播失败', afterClose: 'tell' })
  readonly #parts: RoomExitParts

  constructor(parts: RoomExitParts) {
    super()
    this.#parts = parts
    this.effect(() => {
      if (!this.window) return
      // Read outside untracked on purpose: a new name, cover or speaker has to run the effect
      // again. What the floating service shows is read inside, so an update can't set the effect
      // off by itself.
      const data = this.#miniEntryData
      untracked(() => this.#showsThisRoom && parts.floating.updateLiveRoom(data))
    })
    // Closing this object takes the window along, so none is left that points to a room already
    // gone.
    this.own(() => this.#hideWindow())
  }

  get keepAliveForMinimize(): boolean {
    return this.window !== undefined
  }

  /** The owner has asked the back end to end the broadcast. */
  get isClosingRoom(): boolean {
    return this.#ending.isRunning
  }

  get #about(): string {
    return `roomId=${this.#parts.room.currentRoomId} scopeId=${this.#parts.routeScopeId}`
  }

  get #miniEntryData(): LiveRoomMiniEntryData {
    const { room, isSpeaking } = this.#parts
    const { roomId, roomName, coverUrl } = room.currentRoom.summary
    const loudest = room.session.state.activeSpeakerRtcUserId.trim()
    // Seats are searched only while the loudest user is speaking. Otherwise the list is empty, no
    // speaker is found, and the entry carries '' for id, name and avatar, and false for
    // hasActiveSpeaker.
    const seats = isSpeaking(loudest) ? seatsOf(room.currentAudioRoom) : []
    const speaker = seats.find(({ rtcUserId }) => rtcUserId.trim() === loudest)
    return {
      routeArgs: room.buildResumeRouteArgs(),
      roomId,
      roomName,
      coverUrl,
      speakerRtcUserId: speaker?.rtcUserId.trim() ?? '',
      speakerName: speaker?.displayName ?? '',
      speakerAvatar: speaker?.avatar ?? '',
      hasActiveSpeaker: speaker !== undefined,
    }
  }

  async minimizeToOverlay(): Promise<boolean> {
    const { claim, floating, keepOpen, leaveScreen } = this.#parts
    if (!claim.isHeld) {
      AppToast.show(claim.refusal)
      return false
    }
    const close = () => this.#closeWindow()
    // Nothing has changed up to here, so a refusal leaves the room on its page as it was.
    if (!floating.showLiveRoom(this.#miniEntryData, close, () => void this.#restore())) {
      AppToast.show('暂时无法最小化房间')
      return false
    }
    const window = new FloatingStay()
    // The holder must be in place before the page goes, or nothing would keep the room open in
    // between.
    keepOpen(window)
    this.window = window
    leaveScreen()
    logger.info(`语音房最小化完成: ${this.#about}`)
    return true
  }

  /**
   * The caller doesn't wait for this, so failures are caught here. The window stays when opening
   * fails, and the user can tap again; resumeFromMinimize is what takes it away.
   */
  async #restore(): Promise<void> {
    try {
      await LiveRoomEntrance.instance.open(this.#parts.room.buildResumeRouteArgs(), 'window')
    } catch (error) {
      logger.error(`语音房悬浮球恢复路由异常: ${this.#about} ${errorDetails(error)}`)
      AppToast.show('暂时无法进入语音房，请稍后重试')
    }
  }

  resumeFromMinimize(): void {
    if (!this.window) return
    this.#hideWindow()
    this.#parts.leaveScreen()
    logger.info(`语音房最小化恢复完成: ${this.#about}`)
  }

  /** The window may show another room by now, and stays then. This one ends here unless a page shows it. */
  #hideWindow(): void {
    const { window } = this
    if (this.#showsThisRoom) this.#parts.floating.hide('liveRoom')
    // Cleared before the holder closes, so whatever that closing sets off already finds
    // keepAliveForMinimize false. A second call finds no holder and does no harm.
    this.window = undefined
    window?.close()
  }

  get #showsThisRoom(): boolean {
    const { shown } = this.#parts.floating
    return shown?.kind === 'liveRoom' && shown.data.routeArgs.routeScopeId === this.#parts.routeScopeId
  }

  #closeWindow(): void {
    this.exitRoom()
    AppToast.show('已退出房间')
  }

  /**
   * Safe to call twice: hasLeft is set before anything else runs. The session's leaving isn't
   * awaited, so a slow or failing back end can't hold the user in the room; its error is only
   * logged.
   */
  exitRoom(): void {
    if (this.hasLeft) return
    logger.info(`语音房退出开始: ${this.#about}`)
    const { room, claim, stop } = this.#parts
    this.hasLeft = true
    stop()
    claim.release()
    void room.session.leaveRoom().catch((error) => logger.error('语音房退出会话离房失败', { error }))
    this.#hideWindow()
  }

  async closeCurrentRoom(): Promise<boolean> {
    const { room, api } = this.#parts
    const { snapshot } = room.state
    if (!snapshot) return refuse('当前房间会话尚未准备好')
    if (snapshot.selfRole !== 'host') return refuse('仅房主可关播')
    // Taken before the request, because the user may be in another stay by the time the answer
    // comes.
    const { stay } = room.session
    const isDone = await this.#ending.run(async () => {
      if (api) await api.closeMyRoom(snapshot.roomId)
      else await this.#closeLocalRoom()
      return true
    })
    // With a back end, only the stay that the request was made for may be ended; a later one must
    // go on. A local room has just left its session itself, so its stay isn't asked. The result is
    // true either way, since the broadcast is over.
    if (isDone && (!api || stay.isCurrent)) this.end(liveRoomEndings.roomClosed)
    return isDone === true
  }

  /** A room that only this phone knows is closed when its host is out. */
  async #closeLocalRoom(): Promise<void> {
    const { lastErrorMessage } = await this.#parts.room.session.leaveRoom()
    // A failed leave can come back as a message instead of an exception. Throwing it makes the
    // action fail, so the room isn't ended.
    if (lastErrorMessage !== '') throw new Error(lastErrorMessage)
  }

  /** The back end has ended the stay, and says why. */
  end(message: string): void {
    const { room, claim, stop } = this.#parts
    // A host's own closing can arrive twice, as the answer to the request and as a chatroom event.
    // The first one sets hasClosed, and the second ends here without another toast or intent.
    if (this.hasClosed || !room.isActive) return
    this.hasClosed = true
    stop()
    claim.release()
    void room.session.leaveRoom().catch((error) => logger.error('语音厅终态离房收尾失败', { error }))
    AppToast.show(message)
    this.roomClosedIntents.emit()
    // Whoever told of the end may still be at work with the room.
    queueMicrotask(() => this.#hideWindow())
  }

  onEvent({ type, targetUserId }: LiveRoomChatroomEvent): void {
    const { ending } = liveRoomEvents[type]
    const selfUserId = this.#parts.room.state.snapshot?.selfUserId.trim() ?? ''
    // Without the check for '', an event that has no target would match a snapshot that has no
    // user id, and throw the user out.
    const isAboutSelf = selfUserId !== '' && targetUserId.trim() === selfUserId
    // An ending of 'roomClosed' concerns everybody in the room. Any other ending counts only for
    // its target: when user 7 is the target, user 8 stays.
    if (ending && (ending === 'roomClosed' || isAboutSelf)) this.end(liveRoomEndings[ending])
  }

  afterRoom({ previous, next }: LiveRoomStateChange): void {
    // Catches a closing that shows up in the session's state instead of an event: the snapshot is
    // gone, the phase is idle, and the error contains the closing text. Losing the snapshot
    // without that text, as in a plain leave, ends nothing here.
    const hasLost = previous.snapshot && !next.snapshot && next.phase === 'idle'
    if (hasLost && next.lastErrorMessage.includes(liveRoomEndings.roomClosed))
      this.end(liveRoomEndings.roomClosed)
  }
}

function refuse(text: string): false {
  AppToast.show(text)
  return false
}
