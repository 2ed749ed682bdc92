/** Which post "/dynamics/detail" shows. */
export interface DynamicDetailRouteArgs {
  readonly dynamicId: string
}
