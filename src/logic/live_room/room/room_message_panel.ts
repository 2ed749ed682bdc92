/*
 * Keeps the chats a user can reach from inside a live room and sends people the invitation to come
 * there. A new conversation revision, or a room's first snapshot, leads through refresh to a load
 * that fills the chats. The list shown is then chosen between the back end's own items and these
 * chats, and the unread count, loading flag and error text are all derived from that choice.
 * Invitations are keyed by room and target, and a sent one is remembered under the same key, which
 * the list reads to mark the person as invited.
 */
import { untracked } from '@preact/signals'
import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { Reloads } from '../../../lib_base/controller/reloads'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import type { ImSessionManager } from '../../../manager/im/im_session_manager'
import type { UserManager } from '../../../manager/user/user_manager'
import { ImChatProfile } from '../../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../../model/im/im_chat_route_args'
import {
  isImSystemNotificationUserId,
  normalizeImConversation,
} from '../../../model/im/im_conversation_identity'
import { imSystemUserId } from '../../../model/im/im_identifiers'
import type { LiveRoomMessagePanelItem } from '../../../model/live_room/room/live_room_message_panel_item'
import type { Clock } from '../../../platform/clock/clock'
import type { ImProfileStore } from '../../../service/im/im_profile_store'
import type { LiveRoomMessagePanel } from '../live_room'
import type { LiveRoomContext, LiveRoomStateChange, LiveRoomStateFollower } from '../live_room_context'
import { introduce, messagePanelItemsOf, sortMessagePanelItems } from './message_panel_rows'
import { liveRoomInvitationIdentifier, liveRoomInvitationOf } from './room_invitation'

export interface RoomMessagePanelParts {
  readonly room: LiveRoomContext
  /** Without one there are no chats. */
  readonly im?: Pick<
    ImSessionManager,
    | 'conversationRevision'
    | 'hasConfig'
    | 'ensureConnected'
    | 'fetchConversations'
    | 'sendNativeCustomMessage'
  >
  readonly profiles?: Pick<ImProfileStore, 'prefetchProfiles'>
  readonly users?: Pick<UserManager, 'isLogin' | 'userId'>
  readonly clock?: Clock
}

/** The user's latest chats, within reach while they are in a room, and the way to ask somebody in. */
export class RoomMessagePanel extends Lifetime implements LiveRoomMessagePanel, LiveRoomStateFollower {
  /**
   * Undefined means that no load has succeeded yet, while an empty array means that there are no
   * chats. afterRoom relies on the difference.
   */
  @reactive private accessor chats: readonly LiveRoomMessagePanelItem[] | undefined
  /**
   * A failed load sets this and the next successful one clears it. The chats of an earlier load
   * stay in place meanwhile.
   */
  @reactive private accessor hasFailed = false
  @reactive private accessor viewed: ReadonlySet<string> = new Set()
  /** Whom the user has asked into which room, and whom they are just asking. */
  @reactive private accessor invited: ReadonlySet<string> = new Set()
  readonly #inviting = new UserAction(this, {
    fallback: '邀请发送失败，请稍后重试',
    afterClose: 'tell',
    log: '语音厅邀请发送失败',
    // The first argument is dropped, so the user reads the fallback whatever went wrong, and not a
    // text like "code=5".
    tell: (_, fallback) => AppToast.show(fallback),
  })
  /**
   * Profiles of the last load by user id, kept so that chatArgsOf can hand a full profile to the
   * chat. The getters here don't read it, so it needn't be reactive.
   */
  #people: ReadonlyMap<string, ImChatProfile> = new Map()
  readonly #loads = new Reloads(() => this.#load())
  readonly #parts: RoomMessagePanelParts

  constructor(parts: RoomMessagePanelParts) {
    super(parts.clock)
    this.#parts = parts
    // The effect's first run only subscribes to the revision. Without this flag, building the
    // panel would already ask for a load.
    let isFirst = true
    this.effect(() => {
      void parts.im?.conversationRevision
      // refresh reads further state, such as the login and whether the room is active. Untracked,
      // those reads don't become reasons for this effect to run again.
      if (!isFirst) untracked(() => void this.refresh())
      isFirst = false
    })
  }

  afterRoom({ previous, next }: LiveRoomStateChange): void {
    // Only the step from no snapshot to a snapshot counts, so later changes in the same room don't
    // load again. Chats that are already there are kept for the next room.
    if (!previous.snapshot && next.snapshot && !this.chats) void this.refresh()
  }

  /** What the back end puts there for a room counts more. */
  get items(): readonly LiveRoomMessagePanelItem[] {
    // An empty list from the back end counts as none, and the user's own chats take its place.
    const told = this.#parts.room.currentAudioRoom?.messagePanelItems ?? []
    // The mark goes onto copies and not into chats, so it outlives a reload and works for the back
    // end's items too. Since the key holds the current room, somebody invited into one room isn't
    // marked in the next.
    return sortMessagePanelItems(told.length > 0 ? told : (this.chats ?? [])).map((item) =>
      this.invited.has(this.#placeOf(item)) ? { ...item, inviteStatus: 'invited' } : item,
    )
  }

  get unreadCount(): number {
    // With 3 unread in a viewed chat and 2 in another, the sum is 2.
    return this.items.reduce((sum, { id, unreadCount }) => sum + (this.viewed.has(id) ? 0 : unreadCount), 0)
  }

  get isLoading(): boolean {
    // A reload behind a list that has items stays invisible; the same goes for the error text
    // below.
    return this.#loads.isRunning && this.items.length === 0
  }

  get errorText(): string {
    return this.hasFailed && !this.#loads.isRunning && this.items.length === 0 ? '加载失败，请重试' : ''
  }

  markViewed(): void {
    // The set is replaced and not added to, because the reactive accessor notices an assignment
    // but not a change inside the set.
    this.viewed = new Set([...this.viewed, ...this.items.map(({ id }) => id)])
  }

  async refresh(): Promise<void> {
    // Without a login, a chat configuration or an active room this ends quietly: nothing is loaded
    // and no failure is noted.
    if (this.#canChat && this.#parts.room.isActive) await this.#loads.run({ fresh: true })
  }

  get #canChat(): boolean {
    const { im, users } = this.#parts
    return im?.hasConfig === true && users?.isLogin === true
  }

  async #load(): Promise<void> {
    const { im, profiles } = this.#parts
    if (!im || !this.isAlive) return
    try {
      await im.ensureConnected()
      const items = messagePanelItemsOf(await im.fetchConversations(), this.clock.now())
      // Only conversations have a partner whose profile is worth fetching; other kinds of rows go
      // on without one.
      const partners = items.filter(({ kind }) => kind === 'conversation')
      if (profiles)
        this.#people = await profiles.prefetchProfiles(partners.map(({ targetUserId }) => targetUserId))
      // Assigned after conversations and profiles have both arrived, so a failure at either step
      // leaves the earlier list untouched.
      this.chats = items.map((item) => introduce(item, this.#people.get(item.targetUserId)))
      this.hasFailed = false
    } catch (error) {
      logger.error('语音厅聊天消息加载失败', { error })
      this.hasFailed = true
    }
  }

  chatArgsOf({
    kind,
    targetUserId,
    title,
    avatarUrl,
  }: LiveRoomMessagePanelItem): ImChatRouteArgs | undefined {
    // The back end needn't say who sends its notices.
    const id = kind === 'systemNotice' ? imSystemUserId : targetUserId.trim()
    // Only a row that isn't a system notice and whose target is blank gets here with nothing to
    // open.
    if (id === '') {
      AppToast.show('当前暂无法打开该聊天')
      return undefined
    }
    // Built from what the row itself shows, for targets that the last load brought no profile for,
    // as can happen with items from the back end.
    const known = ImChatProfile.standIn(id).copyWith({ nickname: title, avatar: avatarUrl })
    return new ImChatRouteArgs({ targetUserId: id, profile: this.#people.get(id) ?? known })
  }

  async inviteUser(item: LiveRoomMessagePanelItem): Promise<boolean> {
    // A hidden invitation is turned down without a word, unlike the refusals below, which are
    // told.
    if (item.inviteStatus === 'hidden') return false
    const refusal = this.#refusalOf(item)
    if (refusal !== undefined) {
      AppToast.show(refusal)
      return false
    }
    // Taken before the wait, so a change of rooms while the invitation is on its way can't mark
    // the person as invited into the new room.
    const place = this.#placeOf(item)
    const isSent = await this.#inviting.runWith({ key: place }, async () => {
      await this.#invite(item.targetUserId.trim())
      // The set is read again after the wait, so invitations to others that finished meanwhile are
      // kept.
      this.invited = new Set([...this.invited, place])
      AppToast.show('邀请已发送')
      return true
    })
    // Any result other than true counts as not sent.
    return isSent === true
  }

  async #invite(targetUserId: string): Promise<void> {
    const { room, im } = this.#parts
    // Read once, before the waits, so that the key and the invitation speak of the same room.
    const { currentRoom } = room
    const localKey = `live_room_invite_${currentRoom.summary.roomId}_${targetUserId}_${this.clock.now()}`
    await im?.ensureConnected()
    const code = await im?.sendNativeCustomMessage(
      normalizeImConversation('private', targetUserId),
      liveRoomInvitationIdentifier,
      liveRoomInvitationOf(currentRoom),
      localKey,
    )
    // Only 0 is a success. Without a session manager the code is undefined and fails here too. The
    // throw also keeps inviteUser from marking the person as invited.
    if (code !== 0) throw new Error(`code=${code}`)
  }

  /**
   * The first reason that applies is the one told, so a closed room is named before a missing or
   * unsuitable target.
   */
  #refusalOf({ inviteStatus, targetUserId }: LiveRoomMessagePanelItem): string | undefined {
    const { room, users } = this.#parts
    const target = targetUserId.trim()
    if (inviteStatus === 'invited') return '已邀请过，请稍后再试'
    if (!room.canUseRoomInteractions(room.currentRoom.summary.roomId)) return '房间已关播，暂时无法进入'
    if (target === '' || isImSystemNotificationUserId(target)) return '暂未找到可邀请的聊天对象'
    if (target === users?.userId.trim()) return '不能邀请自己'
    return this.#canChat ? undefined : '聊天服务暂不可用，请稍后再试'
  }

  #placeOf({ targetUserId }: LiveRoomMessagePanelItem): string {
    // For room "r1" and user "42" this gives "r1:42", used both as the key of the running
    // invitation and as the entry in the invited set.
    return `${this.#parts.room.currentRoom.summary.roomId}:${targetUserId}`
  }
}
