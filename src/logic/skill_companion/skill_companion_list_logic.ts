/*
 * Loads those who offer one skill page by page, along with the rooms and the filter that belong to
 * them. First loads and further pages both go through `#load`: without a page number it takes
 * `#wanted`, with one it takes `filter`. `applyFilter` sets `#wanted` and reloads, and `filter`
 * follows only when the answer is in, so a failed load leaves the old filter beside the old list.
 */
import { batch } from '@preact/signals'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { enterLiveRoom } from '../../manager/live_room/live_room_entrance'
import {
  isSameFilter,
  type SkillCompanionListFilter,
} from '../../model/skill_companion/skill_companion_list_filter'
import type {
  SkillCompanionListItem,
  SkillCompanionVoiceRoom,
} from '../../model/skill_companion/skill_companion_list_models'
import type { SkillCompanionListRouteArgs } from '../../model/skill_companion/skill_companion_list_route_args'
import { openCompanionSpace } from '../../service/companion/open_companion_pages'
import { SkillCompanionApiService } from '../../service/skill_companion/skill_companion_api_service'
import { whenBlocked } from '../../service/social/block_changes'

/** Who offers one skill, and rooms to meet them in. */
export class SkillCompanionListLogic extends BaseLogic {
  @reactive accessor voiceRooms: readonly SkillCompanionVoiceRoom[] = []
  /** The filter of the list that is shown. */
  @reactive accessor filter: SkillCompanionListFilter = { sort: 'onlineFirst', gender: 'all' }
  readonly list: PagedList<SkillCompanionListItem>
  readonly #args: SkillCompanionListRouteArgs
  readonly #service: Pick<SkillCompanionApiService, 'fetchPage'>
  /** The filter with which the list is loaded next. */
  #wanted = this.filter

  constructor(
    args: SkillCompanionListRouteArgs,
    service: Pick<SkillCompanionApiService, 'fetchPage'> = new SkillCompanionApiService(),
  ) {
    super({ viewState: 'idle' })
    this.#args = args
    this.#service = service
    const failed = '加载技能陪玩失败'
    this.list = new PagedList(this, (page) => this.#load(page), {
      name: '技能陪玩列表',
      // Somebody who turns up on two pages is kept once by this id.
      idOf: ({ id }) => id,
      fallback: { first: failed, refresh: failed, more: '加载更多失败' },
    })
  }

  protected override onInit(): void {
    super.onInit()
    const { list } = this
    whenBlocked(this, (blockedId) => {
      list.items = list.items.filter(({ userId }) => userId !== blockedId)
    })
    void list.load()
  }

  get title(): string {
    return this.#args.skillName || '技能陪玩'
  }

  /** Keeps the old filter when the list can't be loaded with the new one, or is being loaded already. */
  async applyFilter(filter: SkillCompanionListFilter): Promise<void> {
    if (isSameFilter(filter, this.filter) || this.list.isRefreshing) return
    this.#wanted = filter
    this.list.state = 'busy'
    await this.list.reload()
    // After a success both are already equal. After a failure this withdraws the wish, so that a
    // later refresh doesn't load with a filter the page doesn't show.
    this.#wanted = this.filter
  }

  openCompanion = async ({ userId, companionSkillId }: SkillCompanionListItem): Promise<void> =>
    openCompanionSpace({ userId, initialTab: 'skill', initialCompanionSkillId: companionSkillId })

  openVoiceRoom = (room: SkillCompanionVoiceRoom): Promise<void> => enterLiveRoom(room.entryPreview)

  async #load(page?: number) {
    const { skillId, skillName } = this.#args
    // Thrown before any request, so the list takes it as a failed load and shows this text as its
    // error.
    if (skillId === '') throw new Error('技能参数缺失')
    // Read before the request and stored after it, so the filter shown is the one the answer was
    // fetched with. A further page has to match the list it is added to.
    const filter = page === undefined ? this.#wanted : this.filter
    const answer = await this.#service.fetchPage({ skillId, skillName, filter, page: page ?? 1 })
    if (page === undefined) {
      // One batch, so that nobody sees the new rooms beside the old filter.
      batch(() => {
        this.voiceRooms = answer.voiceRooms
        this.filter = filter
      })
    }
    // Page 1 with `hasMore` gives 2 as the next page; undefined ends the list.
    return { items: answer.companions, next: answer.hasMore ? answer.page + 1 : undefined }
  }
}
