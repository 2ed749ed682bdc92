import { asMap, readText } from '../../../lib_base/util/record_reader'

/** Which theme is marked as the room's own. */
export interface MyLiveRoomThemeRouteArgs {
  readonly selectedThemeId: string
}

/** Arguments that can't be read mark no theme. */
export const readThemeRouteArgs = (args: unknown): MyLiveRoomThemeRouteArgs => ({
  selectedThemeId: readText(asMap(args).selectedThemeId),
})
