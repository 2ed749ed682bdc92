/** Which theme "/live-room/mine/theme" marks as the room's own. */
export interface MyLiveRoomThemeRouteArgs {
  readonly selectedThemeId: string
}
