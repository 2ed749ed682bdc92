import { BaseLogic } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { registry } from '../../../lib_base/controller/registry'
import type { ViewState } from '../../../lib_base/controller/view_state'
import { logger } from '../../../lib_base/log/x_log'
import { UserManager } from '../../../manager/user/user_manager'
import { emptyLeaderboard } from '../../../model/home/leaderboard_boards'
import type { LeaderboardCategoryType, LeaderboardPeriod } from '../../../model/home/leaderboard_enums'
import type { LeaderboardCategoryContent, LeaderboardRouteArgs } from '../../../model/home/leaderboard_models'
import type { RemoteLeaderboard } from '../../../model/home/leaderboard_resps'
import { sampleLiveRoomBoards } from '../../../model/live_room/lists/live_room_sample_boards'
import { LeaderboardApiService } from '../../../service/home/leaderboard_api_service'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'

export interface LeaderboardLogicOptions {
  readonly homeApi?: Pick<LeaderboardApiService, 'fetchBoard'>
  readonly rooms?: Pick<LiveRoomApiGateway, 'fetchRankings'>
  readonly users?: Pick<UserManager, 'user'>
}

const typesOf: Readonly<Record<LeaderboardRouteArgs['preset'], readonly LeaderboardCategoryType[]>> = {
  home: ['order', 'newbie', 'wealth', 'charm'],
  liveRoom: ['charm', 'contribution'],
}

const boardsFor = ({ preset, liveRoomId }: LeaderboardRouteArgs): readonly LeaderboardCategoryContent[] =>
  preset === 'liveRoom' && liveRoomId === ''
    ? sampleLiveRoomBoards()
    : typesOf[preset].map((type) => emptyLeaderboard(type, preset))

/** Who is ahead: in the whole app, or in one voice room. Each board is loaded when it is first looked at. */
export class LeaderboardLogic extends BaseLogic {
  @reactive accessor categories: readonly LeaderboardCategoryContent[]
  @reactive accessor selectedIndex = 0
  @reactive accessor selectedPeriod: LeaderboardPeriod = 'daily'
  /** How far each board is, by type and period. */
  @reactive private accessor loads: Readonly<Record<string, 'busy' | 'done' | 'error'>> = {}
  readonly args: LeaderboardRouteArgs
  readonly #options: LeaderboardLogicOptions
  readonly #users: Pick<UserManager, 'user'>

  constructor(args: LeaderboardRouteArgs, options: LeaderboardLogicOptions = {}) {
    super({ viewState: 'idle' })
    this.args = args
    this.#options = options
    this.#users = options.users ?? registry.find(UserManager)
    this.categories = args.categories ?? boardsFor(args)
    const index = this.categories.findIndex(({ type }) => type === args.initialCategoryType)
    this.selectedIndex = Math.max(0, index)
  }

  protected override onInit(): void {
    super.onInit()
    void this.loadCurrentLeaderboard()
  }

  /** What is to be shown of a board in the selected period. */
  stateOf(category: LeaderboardCategoryContent): ViewState {
    const load = this.loads[keyOf(category.type, this.selectedPeriod)]
    const isEmpty = category[this.selectedPeriod].entries.length === 0
    // What a room's own screen tells of its board stands until the back end's answer.
    if (load === 'error' || (load === 'busy' && isEmpty)) return load
    return load === 'done' && isEmpty ? 'empty' : 'idle'
  }

  switchCategory = (index: number): void => {
    if (!this.categories[index] || index === this.selectedIndex) return
    this.selectedIndex = index
    void this.loadCurrentLeaderboard()
  }

  switchPeriod = (period: LeaderboardPeriod): void => {
    if (period === this.selectedPeriod) return
    this.selectedPeriod = period
    void this.loadCurrentLeaderboard()
  }

  /** Once is enough for each board, unless it failed. */
  loadCurrentLeaderboard = async (): Promise<void> => {
    const type = this.categories[this.selectedIndex]?.type
    const period = this.selectedPeriod
    if (!type || !this.#isRemote) return
    const key = keyOf(type, period)
    if (this.loads[key] === 'busy' || this.loads[key] === 'done') return
    this.loads = { ...this.loads, [key]: 'busy' }
    try {
      this.#take(await this.#fetch(type, period))
      this.loads = { ...this.loads, [key]: 'done' }
    } catch (error) {
      logger.error(`${this.args.preset === 'home' ? '首页' : '房内'}榜单加载失败: ${key}`, { error })
      this.loads = { ...this.loads, [key]: 'error' }
    }
  }

  /** Boards that came with the page are all there is, but for a room's. */
  get #isRemote(): boolean {
    const { preset, categories, liveRoomId } = this.args
    return preset === 'home' ? categories === undefined : liveRoomId !== ''
  }

  #fetch(type: LeaderboardCategoryType, period: LeaderboardPeriod): Promise<RemoteLeaderboard> {
    const { homeApi = new LeaderboardApiService(), rooms = new LiveRoomApiGateway() } = this.#options
    return this.args.preset === 'home'
      ? homeApi.fetchBoard(type, period)
      : rooms.fetchRankings(this.args.liveRoomId, type, period)
  }

  /** The answer itself says which board it is. */
  #take(answer: RemoteLeaderboard): void {
    const board = answer.toBoard(this.#users.user)
    this.categories = this.categories.map((category) => {
      if (category.type !== answer.type) return category
      const ruleDialog = answer.ruleDialog?.toDialogData(category.ruleDialog) ?? category.ruleDialog
      return { ...category, [answer.period]: board, ruleDialog }
    })
  }
}

const keyOf = (type: LeaderboardCategoryType, period: LeaderboardPeriod): string => `${type}_${period}`
