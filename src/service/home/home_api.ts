/*
 * Fetches what the home page is made of: skills, the companion in the spotlight and the hot feed.
 * The public methods describe their request with path, parser and texts, and one private method
 * runs it, logs its course and throws on failure. The requests don't depend on each other, and the
 * feed's cursor is kept by the caller.
 */
import { ApiPaths } from '../../config/api_paths'
import { logger } from '../../lib_base/log/x_log'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure, type Parser } from '../../lib_base/net/api_result'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { resultOf } from '../../lib_base/net/result_of'
import { readRecords, requireList, requireMap } from '../../lib_base/util/record_reader'
import { InterestCategoryOption } from '../../model/companion/skill_catalogue'
import { HomeHotFeedResp } from '../../model/home/home_hot_feed_models'
import {
  type HomeSpotlightCompanion,
  HomeSpotlightCompanionResp,
} from '../../model/home/home_spotlight_companion'
import { nextMicros } from '../../platform/clock/clock'

/**
 * One GET request as the methods below describe it. The type parameter ties the parser to
 * `describe`, which sees the parsed answer and runs only on success.
 */
interface HomeRequest<T> {
  /** How log lines call it. */
  readonly name: string
  readonly traceName: string
  readonly path: string
  readonly parser: Parser<T>
  readonly query?: Readonly<Record<string, unknown>>
  /** What the user reads when the back end gives no reason. */
  readonly fallback: string
  /** What a log line tells of an answer. */
  readonly describe: (answer: T) => string
}

/** What the home page shows. Each request fails with a text for the user. */
export class HomeApi {
  static readonly feedPageSize = 10

  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /** The skills that suit the user best come first. */
  fetchSkills(): Promise<readonly InterestCategoryOption[]> {
    return this.#get({
      name: '首页技能',
      traceName: 'home_skills',
      path: ApiPaths.catalogues.homeSkills,
      // Unusable skills are left out while the order received is kept; the logged count is that of
      // the skills left.
      parser: (data) =>
        readRecords(requireList(data), InterestCategoryOption.fromJson).filter((skill) => skill.isUsable),
      fallback: '获取首页技能失败',
      describe: (skills) => `count=${skills.length}`,
    })
  }

  /** Undefined when nobody stands in the spotlight. */
  async fetchSpotlightCompanion(): Promise<HomeSpotlightCompanion | undefined> {
    const { companion } = await this.#get({
      name: '首页热门陪玩师',
      traceName: 'home_spotlight_companion',
      path: ApiPaths.home.spotlightCompanion,
      parser: HomeSpotlightCompanionResp.fromJson,
      fallback: '获取热门陪玩师失败',
      describe: (answer) => `userId=${answer.companion?.userId ?? ''}`,
    })
    // A missing companion is a valid answer and not a failure, so it passes through as undefined.
    return companion?.toViewData()
  }

  /** The first page without a cursor. */
  fetchHotFeed(cursor?: string): Promise<HomeHotFeedResp> {
    return this.#get({
      name: '首页热门推荐',
      traceName: 'home_hot_feed',
      path: ApiPaths.home.hotFeed,
      parser: (data) => HomeHotFeedResp.fromJson(requireMap(data)),
      query: { cursor: cursor?.trim() || undefined, pageSize: HomeApi.feedPageSize },
      fallback: '获取热门推荐失败',
      describe: ({ items, resolvedHasMore }) => `itemCount=${items.length} hasMore=${resolvedHasMore}`,
    })
  }

  /**
   * Resolves with the parsed data or throws an ApiFailure whose message can be shown to the user.
   */
  async #get<T>({ name, traceName, path, parser, query, fallback, describe }: HomeRequest<T>): Promise<T> {
    // The same id goes into the request and its log lines, so that a start can be matched with its
    // outcome when several requests overlap.
    const requestTraceId = `${traceName}_${nextMicros()}`
    logger.info(`${name}请求开始: traceId=${requestTraceId}`)
    const request = { method: 'get' as const, path, parser, queryParameters: query, requestTraceId }
    const { code, data, msg } = await resultOf(this.api.requestTyped(request))
    // Code 0 is not enough: without data the request counts as failed, and the error thrown then
    // carries code 0. Callers can't tell success from failure by the code alone.
    if (code === 0 && data !== undefined) {
      logger.info(`${name}请求成功: traceId=${requestTraceId} ${describe(data)}`)
      return data
    }
    logger.warning(`${name}请求失败: traceId=${requestTraceId} code=${code} msg=${msg ?? ''}`)
    throw new ApiFailure(code, resolveErrorMessage(msg, fallback))
  }
}
