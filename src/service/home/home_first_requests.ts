import { ApiPaths } from '../../config/api_paths'

export const hotFeedPageSize = 10

/** What the home asks for as it opens, so that the start can ask ahead. */
export const homeFirstRequests = [
  { path: ApiPaths.home.hotFeed, queryParameters: { pageSize: hotFeedPageSize } },
  { path: ApiPaths.catalogues.homeSkills },
  { path: ApiPaths.home.spotlightCompanion },
]
