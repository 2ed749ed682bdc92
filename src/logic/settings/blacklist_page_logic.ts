import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { BlacklistUser } from '../../model/settings/blacklist_user'
import { ImApiGateway } from '../../service/im/im_api_gateway'
import { blockChanges } from '../../service/social/block_changes'

/** Whom the user has blocked. */
export class BlacklistPageLogic extends BaseLogic {
  readonly users: PagedList<BlacklistUser>
  readonly #removing = new UserAction(this, { fallback: '解除拉黑失败，请稍后重试', afterClose: 'keepQuiet' })
  readonly #gateway: Pick<ImApiGateway, 'fetchBlacklist' | 'unblockUser'>

  constructor(gateway: Pick<ImApiGateway, 'fetchBlacklist' | 'unblockUser'> = registry.find(ImApiGateway)) {
    super({ viewState: 'idle' })
    this.#gateway = gateway
    this.users = new PagedList(this, async () => ({ items: await gateway.fetchBlacklist() }), {
      name: '黑名单',
      fallback: '加载黑名单失败，请稍后重试',
    })
  }

  protected override onInit(): void {
    void this.users.load()
  }

  /** Those who are being taken off the list. */
  get removingIds(): ReadonlySet<string> {
    return this.#removing.runningKeys
  }

  removeUser = ({ userId }: BlacklistUser): Promise<void> =>
    this.#removing.runWith({ key: userId }, async () => {
      await this.#gateway.unblockUser(userId)
      blockChanges.emit({ userId, isBlocked: false })
      if (!this.isAlive) return
      const { users } = this
      users.items = users.items.filter((user) => user.userId !== userId)
      // What is on its way may not know of the change.
      if (users.isRefreshing) void users.reload()
      AppToast.show('已解除拉黑')
    })
}
