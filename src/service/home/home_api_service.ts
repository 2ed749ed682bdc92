/*
 * Reads the three parts of the home page from the back end: the skills, the spotlight companion
 * and the hot feed. Each method hands answerOf a path, a parser for the data, a fallback text and
 * a short summary of the answer. They share only the client, so they can run in any order.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { requireMap } from '../../lib_base/util/record_reader'
import { type InterestCategoryOption, readUsableOptions } from '../../model/companion/skill_catalogue'
import { HomeHotFeedResp } from '../../model/home/home_hot_feed_models'
import {
  type HomeSpotlightCompanion,
  HomeSpotlightCompanionResp,
} from '../../model/home/home_spotlight_companion'
import { hotFeedPageSize } from './home_first_requests'

/** What the home page shows. Each request fails with a text for the user. */
export class HomeApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** The skills that suit the user best come first. */
  fetchSkills(): Promise<readonly InterestCategoryOption[]> {
    return answerOf(this.api, {
      name: '首页技能请求',
      trace: 'home_skills',
      path: ApiPaths.catalogues.homeSkills,
      parser: readUsableOptions,
      fallback: '获取首页技能失败',
      describe: (skills) => `count=${skills.length}`,
    })
  }

  /** Undefined when nobody stands in the spotlight. */
  async fetchSpotlightCompanion(): Promise<HomeSpotlightCompanion | undefined> {
    const { companion } = await answerOf(this.api, {
      name: '首页热门陪玩师请求',
      trace: 'home_spotlight_companion',
      path: ApiPaths.home.spotlightCompanion,
      parser: (data) => HomeSpotlightCompanionResp.fromJson(data),
      fallback: '获取热门陪玩师失败',
      describe: (answer) => `userId=${answer.companion?.userId ?? ''}`,
    })
    // An empty spotlight is a parsed answer without a companion, so it ends as undefined here and
    // not as a rejection.
    return companion?.toViewData()
  }

  /** Without a cursor it gives the first page. */
  fetchHotFeed(cursor?: string, pageSize = hotFeedPageSize): Promise<HomeHotFeedResp> {
    // A blank cursor such as ' ' trims to '' and is passed on as undefined, like no cursor at all.
    // The default size is the constant that homeFirstRequests uses too, so both ask for 10.
    return answerOf(this.api, {
      name: '首页热门推荐请求',
      trace: 'home_hot_feed',
      path: ApiPaths.home.hotFeed,
      parser: (data) => HomeHotFeedResp.fromJson(requireMap(data)),
      queryParameters: { cursor: cursor?.trim() || undefined, pageSize },
      fallback: '获取热门推荐失败',
      describe: ({ items, resolvedHasMore }) => `itemCount=${items.length} hasMore=${resolvedHasMore}`,
    })
  }
}
