import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { UserAction } from '../../lib_base/controller/user_action'
import { openPage, openSheet } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { LiveRoomUserItem } from '../../model/live_room/people/live_room_user_item'
import type { LiveRoomUserListArgs } from '../../model/live_room/people/live_room_user_list_args'
import type { LiveRoomModeration } from './live_room'

/** Who is barred from a room, or was kicked out of it. */
export class RoomUserListLogic extends BaseLogic {
  @reactive accessor users: readonly LiveRoomUserItem[] = []
  readonly #removing = new UserAction(this, { fallback: '解除失败，请重试', afterClose: 'keepQuiet' })

  constructor(readonly args: LiveRoomUserListArgs) {
    super()
  }

  protected override onInit(): void {
    void this.load()
  }

  readonly load = async (): Promise<void> => {
    this.setBusy()
    try {
      this.#show(await this.args.load())
    } catch {
      this.setError(-1, '')
    }
  }

  /** Whom the user is letting in again. */
  get removingIds(): ReadonlySet<string> {
    return this.#removing.runningKeys
  }

  /** One at a time. */
  async remove(user: LiveRoomUserItem): Promise<void> {
    const userId = user.userId.trim()
    if (userId === '' || this.#removing.isRunning) return
    await this.#removing.runWith({ key: userId }, async () => {
      await this.args.remove?.(user)
      if (!this.isAlive) return
      this.#show(this.users.filter((other) => other.userId.trim() !== userId))
      AppToast.show('已解除')
    })
  }

  #show(users: readonly LiveRoomUserItem[]): void {
    this.users = users
    if (users.length > 0) this.setIdle()
    else this.setEmpty()
  }
}

/** Over the room's page: this device remembers whom its moderator has barred. */
export const showLiveRoomBlacklistSheet = (
  page: Route,
  moderation: Pick<LiveRoomModeration, 'blacklistedUsers' | 'removeBlacklistedUser'>,
): Promise<void> =>
  openSheet(
    '/live-room/user-list-sheet',
    {
      list: 'blacklist',
      load: async () => moderation.blacklistedUsers,
      remove: async (user) => moderation.removeBlacklistedUser(user),
    },
    { page, barrierLabel: '房间黑名单' },
  )

export const showLiveRoomKickedUsersSheet = (
  page: Route,
  moderation: Pick<LiveRoomModeration, 'kickedUsers'>,
): Promise<void> =>
  openSheet(
    '/live-room/user-list-sheet',
    { list: 'kickedUsers', load: async () => moderation.kickedUsers },
    { page, barrierLabel: '被踢用户' },
  )

/** Outside the room nothing is known of either. */
export const openLiveRoomUserListPage = (list: LiveRoomUserListArgs['list']): Promise<void> =>
  openPage('/live-room/user-list', { list, load: async () => [] })
