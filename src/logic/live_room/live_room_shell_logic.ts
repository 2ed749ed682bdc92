import { Lifetime } from '../../lib_base/controller/lifetime'
import { reactive } from '../../lib_base/controller/reactive'
import { type Key, registry } from '../../lib_base/controller/registry'
import { share } from '../../lib_base/controller/shared'
import { logger } from '../../lib_base/log/x_log'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { ImSessionManager } from '../../manager/im/im_session_manager'
import { MediaFloatingOverlayService } from '../../manager/media/media_floating_overlay_service'
import { MediaSessionCoordinator } from '../../manager/media/media_session_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import { LiveRoomRouteArgs } from '../../model/live_room/live_room_route_args'
import { LiveRoomMockData } from '../../model/live_room/room/live_room_mock_data'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../model/live_room/room/live_room_view_data'
import type { LiveRoomSessionState } from '../../model/live_room/session/live_room_session_state'
import type { AppBannerItem } from '../../model/system/app_banner'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { type AppLifeCycle, browserLifeCycle } from '../../platform/host/app_life_cycle'
import type { Preferences } from '../../platform/preferences/preferences'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { ActiveLiveRoom } from '../../service/live_room/active_live_room'
import { LiveRoomApiGateway } from '../../service/live_room/live_room_api_gateway'
import type { BannerApiService } from '../../service/system/banner_api_service'
import { readCachedServerNowUtc } from '../../service/system/server_time'
import type { LiveRoom } from './live_room'
import type { LiveRoomContext, LiveRoomStateFollower } from './live_room_context'
import type { LiveRoomSession } from './live_room_session'
import { mergePreviewRoom, withOwnAvatar } from './room/merge_preview_room'
import type { RecentKeys } from './room/recent_keys'
import { RoomActions } from './room/room_actions'
import { RoomApplicants } from './room/room_applicants'
import { RoomAudio } from './room/room_audio'
import { RoomBinding } from './room/room_binding'
import { RoomClaim } from './room/room_claim'
import { RoomEffects } from './room/room_effects'
import { RoomEntry } from './room/room_entry'
import { RoomEventNotices } from './room/room_event_notices'
import { RoomEvents } from './room/room_events'
import { RoomExit } from './room/room_exit'
import { RoomFeed } from './room/room_feed'
import { RoomFloatingBanner } from './room/room_floating_banner'
import { RoomGifts } from './room/room_gifts'
import { RoomMessagePanel } from './room/room_message_panel'
import { RoomMessages } from './room/room_messages'
import { RoomMic } from './room/room_mic'
import { RoomMicNotices } from './room/room_mic_notices'
import { RoomModeration } from './room/room_moderation'
import { RoomPager } from './room/room_pager'
import { RoomRights } from './room/room_rights'
import { RoomRoles } from './room/room_roles'
import { RoomSeats } from './room/room_seats'
import { LiveRoomSessionCoordinator } from './session/live_room_session_coordinator'

export interface LiveRoomShellServices {
  readonly session: LiveRoomSession
  readonly media: MediaSessionCoordinator
  readonly floating: MediaFloatingOverlayService
  readonly api?: Pick<LiveRoomApiGateway, 'closeMyRoom'>
  readonly users?: UserManager
  readonly im?: ImSessionManager
  readonly profiles?: Pick<ImProfileStore, 'prefetchProfiles'>
  /** Rooms that one can look around in without a back end. */
  readonly sampleRooms?: readonly LiveRoomViewData[]
  readonly bannerApi?: Pick<BannerApiService, 'fetchBanners'>
  readonly clock?: Clock
  readonly lifeCycle?: AppLifeCycle
  readonly preferences?: Preferences
  /** What this phone has told of already; the app's own memory when left out. */
  readonly knownEvents?: RecentKeys
}

const registeredServices = (args: LiveRoomRouteArgs): LiveRoomShellServices => ({
  session: new LiveRoomSessionCoordinator(args),
  media: registry.find(MediaSessionCoordinator),
  floating: registry.find(MediaFloatingOverlayService),
  api: registry.tryFind(LiveRoomApiGateway),
  users: registry.tryFind(UserManager),
  im: registry.tryFind(ImSessionManager),
  profiles: registry.tryFind(ImProfileStore),
  sampleRooms: registry.isRegistered(LiveRoomApiGateway) ? [] : LiveRoomMockData.buildRooms(),
  lifeCycle: browserLifeCycle,
})

/** The phone's clock may be off by this much. */
const clockToleranceMs = 2_000

/** One visit to the voice rooms, whether a page shows it or the floating window. */
export class LiveRoomShellLogic extends Lifetime implements LiveRoomContext, LiveRoom, ActiveLiveRoom {
  readonly session: LiveRoomSession
  @reactive accessor state: LiveRoomSessionState
  readonly pager: RoomPager
  readonly entry: RoomEntry
  readonly exit: RoomExit
  readonly rights = new RoomRights(this)
  readonly audio: RoomAudio
  readonly mic: RoomMic
  readonly applicants: RoomApplicants
  readonly seats: RoomSeats
  readonly moderation: RoomModeration
  readonly roles: RoomRoles
  readonly messages: RoomMessages
  readonly gifts: RoomGifts
  readonly effects: RoomEffects
  readonly messagePanel: RoomMessagePanel
  readonly #args: LiveRoomRouteArgs
  readonly #users: UserManager | undefined
  readonly #claim: RoomClaim
  readonly #binding: RoomBinding
  readonly #banner: RoomFloatingBanner
  /** In this order they deal with a change, before and after the room is on the screen. */
  readonly #followers: readonly LiveRoomStateFollower[]

  /** The visit under way in that scope, or a new one. It ends with the last of its holders. */
  static heldBy(holder: Lifetime, args: LiveRoomRouteArgs): LiveRoomShellLogic {
    const key = ActiveLiveRoom as Key<LiveRoomShellLogic>
    return share(holder, key, () => new LiveRoomShellLogic(args), args.controllerTag)
  }

  constructor(args: LiveRoomRouteArgs, services = registeredServices(args)) {
    const { session, media, floating, api, users, clock = systemClock, lifeCycle } = services
    const { im, profiles } = services
    super(clock)
    this.#args = args
    this.#users = users
    this.session = session
    this.state = session.state
    this.#claim = new RoomClaim(media, args.routeScopeId)
    const onRoomChanged = () => {
      this.#leaveScreen()
      void this.#enter()
    }
    this.pager = new RoomPager(args, onRoomChanged, services.sampleRooms)
    this.#binding = this.own(new RoomBinding(this, clock, lifeCycle))
    this.entry = new RoomEntry(this, this.pager, () => this.#enter())
    this.audio = this.own(new RoomAudio(this, services.preferences))
    this.mic = this.own(new RoomMic(this, clock))
    this.exit = this.own(
      new RoomExit({
        room: this,
        routeScopeId: args.routeScopeId,
        claim: this.#claim,
        floating,
        api,
        isSpeaking: this.audio.isSpeaking,
        keepOpen: (holder) => LiveRoomShellLogic.heldBy(holder, args),
        leaveScreen: () => this.#leaveScreen(),
        stop: () => this.#binding.stop(),
      }),
    )
    const { rights } = this
    const feed = new RoomFeed(this, users, clock)
    const actions = new RoomActions(this)
    this.applicants = new RoomApplicants(this, rights, actions)
    this.seats = new RoomSeats(this, rights, actions, feed)
    this.moderation = new RoomModeration(this, rights, actions, feed)
    this.roles = new RoomRoles(this, rights)
    this.messages = new RoomMessages(this, feed, clock)
    this.effects = new RoomEffects(this, this.exit, clock)
    this.gifts = new RoomGifts(this, feed, this.effects, { users })
    this.messagePanel = this.own(new RoomMessagePanel({ room: this, im, profiles, users, clock }))
    this.#banner = this.own(new RoomFloatingBanner(this, services.bannerApi, clock))
    const told = new RoomEventNotices(this, feed, rights)
    const events = this.own(
      new RoomEvents({
        room: this,
        feed,
        rights,
        followers: [told, feed, this.gifts, this.effects, this.exit],
        knownEverywhere: services.knownEvents,
        clock,
      }),
    )
    const micNotices = new RoomMicNotices(this, rights, feed, told, this.applicants)
    this.#followers = [
      this.pager,
      micNotices,
      events,
      this.audio,
      this.entry,
      this.exit,
      this.effects,
      this.messagePanel,
    ]
    this.listen(session.states, (state) => this.#follow(state))
    this.listen(session.terminations, ({ message }) => this.exit.end(message))
    this.listen(session.audio.rtcSpeakingChanges, (speaking) => this.audio.hear(speaking))
    this.own(() => this.#end())
  }

  /** The registry calls it when it takes the room in. */
  open(): void {
    void this.#enter()
    // The next user doesn't get this one's room.
    if (this.#users) this.#users.hooks.leaveRoom = () => this.exit.exitRoom()
  }

  async #enter(): Promise<void> {
    if (!this.isActive) return
    if (!this.#claim.take()) {
      this.entry.fail(this.#claim.refusal)
      return AppToast.show(this.#claim.refusal)
    }
    await this.#binding.bindCurrentRoom()
    void this.#banner.loadFirst()
  }

  #end(): void {
    this.#leaveScreen()
    this.#claim.release()
    const about = `roomId=${this.currentRoomId} scopeId=${this.#args.routeScopeId}`
    this.session.dispose().then(
      () => logger.info(`语音房销毁会话收尾完成: ${about}`),
      (error) => logger.error(`语音房销毁会话收尾失败: ${about}`, { error }),
    )
  }

  #leaveScreen(): void {
    for (const follower of this.#followers) follower.onRoomLeft?.()
  }

  get isActive(): boolean {
    return this.isAlive && !this.exit.hasLeft
  }

  get currentRoom(): LiveRoomViewData {
    return this.pager.currentRoom
  }

  get currentRoomId(): string {
    return this.currentRoom.summary.roomId
  }

  get currentAudioRoom(): Audio11SeatRoomViewData | undefined {
    const rooms = [this.currentRoom, this.state.snapshot?.room]
    return rooms.find((room) => room instanceof Audio11SeatRoomViewData)
  }

  get floatingBanner(): AppBannerItem | undefined {
    return this.#banner.item
  }

  canUseRoomInteractions(roomId: string): boolean {
    return !this.exit.hasClosed && this.state.snapshot?.roomId === roomId
  }

  buildResumeRouteArgs(): LiveRoomRouteArgs {
    const { roomId, preferredType } = this.currentRoom.summary
    const opening = { roomId, initialRoomType: preferredType, initialPreviewRoom: this.currentRoom }
    return new LiveRoomRouteArgs(opening, this.#args.routeScopeId)
  }

  roomNow(): number {
    const now = this.clock.now()
    const serverNow = readCachedServerNowUtc() ?? now
    return Math.abs(serverNow - now) > clockToleranceMs ? serverNow : now
  }

  #follow(next: LiveRoomSessionState): void {
    // What has ended stays in sight as it was, until its page has gone.
    if (!this.isActive || this.exit.hasClosed) return
    const change = { previous: this.state, next }
    this.state = next
    if (this.#followers.some((follower) => follower.beforeRoom?.(change))) return
    // A role may have changed the room since.
    const { snapshot } = this.session.state
    if (snapshot) {
      const { roomId } = snapshot
      const fresh = withOwnAvatar(snapshot, this.#users?.user)
      const shown = this.pager.roomOf(roomId)
      const isPreview = this.pager.isPreview(roomId)
      // What has changed here, such as a new line, is on the screen already.
      if (isPreview || fresh !== shown)
        this.pager.keep(mergePreviewRoom(shown, fresh, isPreview), { isWhole: true })
    }
    for (const follower of this.#followers) follower.afterRoom?.(change)
  }

  replaceRoom(room: LiveRoomViewData): void {
    this.pager.keep(room)
    if (this.session.state.snapshot?.roomId === room.summary.roomId) {
      this.session.editSnapshot((snapshot) => snapshot.copyWith({ room }))
    }
  }
}
