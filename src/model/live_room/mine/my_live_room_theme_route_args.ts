import { asMap, readText } from '../../../lib_base/util/record_reader'

/** Which theme is marked as the room's own. */
export interface MyLiveRoomThemeRouteArgs {
  readonly selectedThemeId: string
}

/** Whatever isn't known marks none. */
export const readThemeRouteArgs = (args: unknown): MyLiveRoomThemeRouteArgs => ({
  selectedThemeId: readText(asMap(args).selectedThemeId),
})
