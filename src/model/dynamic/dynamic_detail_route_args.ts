/** Which post "/dynamics/detail" shows. */
export interface DynamicDetailRouteArgs {
  readonly dynamicId: string
}

/** What the page gives back when the user has changed whether they like the post. */
export interface DynamicDetailRouteResult {
  readonly postId: string
  readonly liked: boolean
  readonly likeCount: number
}
