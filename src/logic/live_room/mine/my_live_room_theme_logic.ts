/*
 * Loads the room backgrounds and hands the chosen one to the route as its result. The current
 * choice comes in through the route arguments and only marks an option in the list. Nothing is
 * saved here; that is left to whoever opened the page or sheet.
 */
import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import type { LiveRoomThemeOption } from '../../../model/live_room/mine/my_live_room_info'
import type { MyLiveRoomThemeRouteArgs } from '../../../model/live_room/mine/my_live_room_theme_route_args'
import { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'

/** The backgrounds to choose from, on a page or in a sheet, which closes with the chosen one. */
export class MyLiveRoomThemeLogic extends BaseLogic {
  @reactive accessor themes: readonly LiveRoomThemeOption[] = []
  @reactive private accessor selectedThemeId: string
  readonly #route: Route
  readonly #gateway = new LiveRoomApiGateway(this.api)

  constructor(route: Route, { selectedThemeId }: MyLiveRoomThemeRouteArgs, options: BaseLogicOptions = {}) {
    super(options)
    this.#route = route
    // Trimmed like the form's themeId, so that stray spaces don't hide the current choice.
    this.selectedThemeId = selectedThemeId.trim()
  }

  protected override onInit(): void {
    void this.loadThemes()
  }

  loadThemes = async (): Promise<void> => {
    this.setBusy()
    try {
      // Replaced only on success; a failed reload keeps the earlier list behind the error.
      this.themes = await this.#gateway.fetchThemes()
      this.setIdle()
    } catch (error) {
      logger.error('加载语音房主题失败', { error })
      this.setError(-1, BaseLogic.resolveErrorMessage(error, '加载语音房主题失败'))
    }
  }

  isSelected({ id }: LiveRoomThemeOption): boolean {
    return id === this.selectedThemeId
  }

  selectTheme(theme: LiveRoomThemeOption): void {
    // Moves the mark before closing, so the new choice shows while the page goes away.
    this.selectedThemeId = theme.id.trim()
    this.#route.close(theme)
  }
}
