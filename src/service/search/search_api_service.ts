/*
 * Finds people in two ways: by keyword, one page at a time, or as a short list drawn from the home
 * feed. The search goes straight through `answerOf`, while the recommendations reuse
 * `HomeApiService` with the same client and narrow its items down to distinct companions.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { HomeHotCompanionItem } from '../../model/home/home_hot_feed_items'
import { SearchRecommendedUser, SearchUserPageResp } from '../../model/search/search_users'
import { HomeApiService } from '../home/home_api_service'

const pageSize = 20
const mostRecommended = 4

/** Finds people. Each request fails with a text for the user. */
export class SearchApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  searchUsers = (keyword: string, page: number) =>
    answerOf(this.api, {
      name: '搜索用户',
      about: `page=${page}`,
      path: ApiPaths.home.searchUsers,
      queryParameters: { keyword, page, pageSize },
      parser: (data) => SearchUserPageResp.fromJson(data),
      describe: ({ users, total }) => `count=${users.length} total=${total}`,
      fallback: '搜索用户失败',
    })

  /** The companions at the head of the home feed, each once. */
  async fetchRecommendedUsers(): Promise<readonly SearchRecommendedUser[]> {
    // The feed may hold other types or repeats, so fewer than four people can be left, or none.
    const { items } = await new HomeApiService(this.api).fetchHotFeed(undefined, mostRecommended)
    const companions = items
      .filter(({ type }) => type === 'companion')
      .map(({ id, payload }) => HomeHotCompanionItem.fromJson(id, payload))
      .filter(({ userId }) => userId !== '')
    // Keeps the first item for each user. With users a, b, a the third sits at 2 while `findIndex`
    // gives 0, so it is dropped.
    return companions
      .filter(({ userId }, at) => at === companions.findIndex((each) => each.userId === userId))
      .slice(0, mostRecommended)
      .map((companion) => SearchRecommendedUser.fromHomeHotCompanionItem(companion))
  }
}
