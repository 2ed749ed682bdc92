/*
 * Asks for one leaderboard by category and period and parses the answer.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { requireMap } from '../../lib_base/util/record_reader'
import { LeaderboardCategoryType, type LeaderboardPeriod } from '../../model/home/leaderboard_enums'
import { HomeLeaderboardApiResp } from '../../model/home/leaderboard_resps'

/** The boards of the whole app. */
export class LeaderboardApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * Only 'daily' becomes DAY; any other period is sent as WEEK, so a further period would need a
   * case of its own. `about` keeps the caller's value, so 'daily' shows there as `period=daily`.
   * The limit is 20 for every board.
   */
  fetchBoard = (type: LeaderboardCategoryType, period: LeaderboardPeriod) =>
    answerOf(this.api, {
      name: '首页榜单请求',
      trace: 'home_leaderboard',
      about: `type=${type} period=${period}`,
      path: ApiPaths.home.leaderboards,
      queryParameters: {
        type: LeaderboardCategoryType[type],
        period: period === 'daily' ? 'DAY' : 'WEEK',
        limit: 20,
      },
      parser: (data) => HomeLeaderboardApiResp.fromJson(requireMap(data)),
      fallback: '榜单加载失败，请稍后重试',
    })
}
