/*
 * Loads the lists of follows and visits page by page, and the summary of the follows. The tab
 * picks a path and a fallback text from one of two tables, and the rest of the request is the same
 * for both tabs of a list. Failures are given the level error.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { FollowRelationPageResp, FollowRelationSummaryResp } from '../../model/social/follow_relation_models'
import type { FollowRelationTab } from '../../model/social/follow_relation_route_args'
import { VisitRecordPageResp } from '../../model/social/visit_record_models'
import type { VisitRecordTab } from '../../model/social/visit_record_route_args'

/**
 * Used for the query and the log line alike, so the two can't drift apart.
 */
const pageSize = 20

/**
 * The keys are the tab names. A new tab needs an entry here, or in visits, before the lookup by
 * tab compiles.
 */
const follows = {
  following: { path: ApiPaths.social.following, fallback: '我关注的人加载失败' },
  followers: { path: ApiPaths.social.followers, fallback: '我的粉丝加载失败' },
}
const visits = {
  viewed: { path: ApiPaths.social.viewed, fallback: '我看过的人加载失败' },
  visitors: { path: ApiPaths.social.visitors, fallback: '最近访客加载失败' },
}

/** Whom the user follows and looks at, and the other way round. Each call fails with a text for the user. */
export class SocialApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * Spreading the entry fills in path and fallback: followers gives the followers path and
   * 我的粉丝加载失败.
   */
  fetchFollows = (tab: FollowRelationTab, page: number) =>
    answerOf(this.api, {
      ...follows[tab],
      name: '关注关系加载',
      about: `action=fetchPage tab=${tab} page=${page} pageSize=${pageSize}`,
      queryParameters: { page, pageSize },
      parser: (data) => FollowRelationPageResp.fromJson(data),
      level: 'error',
    })

  fetchFollowSummary = () =>
    answerOf(this.api, {
      name: '关注关系加载',
      about: 'action=fetchSummary',
      path: ApiPaths.social.followSummary,
      parser: (data) => FollowRelationSummaryResp.fromJson(data),
      level: 'error',
      fallback: '关注关系摘要加载失败',
    })

  fetchVisits = (tab: VisitRecordTab, page: number) =>
    answerOf(this.api, {
      ...visits[tab],
      name: '访问记录加载',
      about: `action=fetchPage tab=${tab} page=${page} pageSize=${pageSize}`,
      queryParameters: { page, pageSize },
      parser: (data) => VisitRecordPageResp.fromJson(data),
      level: 'error',
    })
}
