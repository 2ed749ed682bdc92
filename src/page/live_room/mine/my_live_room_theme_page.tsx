/*
 * Lets the user pick a background theme, on a page of its own or in a sheet. Both entries create
 * the same logic from the route's arguments and draw the same `Themes` grid, so they differ only
 * in their frame. The logic loads the themes and knows which is selected; a tap on a card goes to
 * `selectTheme`.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { MyLiveRoomThemeLogic } from '../../../logic/live_room/mine/my_live_room_theme_logic'
import type { LiveRoomThemeOption } from '../../../model/live_room/mine/my_live_room_info'
import { readThemeRouteArgs } from '../../../model/live_room/mine/my_live_room_theme_route_args'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { LineIcon } from '../../common/icons/line_icon'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './my_live_room_theme_page.module.css'

/**
 * Shared by both entries, so the page and the sheet have to be opened with arguments that
 * `readThemeRouteArgs` understands.
 */
const create = (route: Route) => new MyLiveRoomThemeLogic(route, readThemeRouteArgs(route.args))

export const myLiveRoomThemePage = definePage({
  create,
  view: ({ logic }) => (
    <main class={css.page} data-key="my_live_room_theme_page">
      <CommonAppBar title={<span data-key="my_live_room_theme_title">主题</span>} />
      <Themes logic={logic} />
    </main>
  ),
})

/** The themes in a sheet over a room. */
export const myLiveRoomThemeSheet = definePage({
  create,
  view: ({ logic }) => (
    <XBottomDialogSheet
      surfaceKey="my_live_room_theme_sheet"
      title="主题"
      borderRadius="20px 20px 0 0"
      headerPadding={{ left: 15, top: 24, right: 15 }}
    >
      <div class={css.sheet}>
        <Themes logic={logic} />
      </div>
    </XBottomDialogSheet>
  ),
})

interface Props {
  readonly logic: MyLiveRoomThemeLogic
}

/**
 * The grid is passed as a function, which leaves it to `getPageStateView` whether to draw it. An
 * empty list gets a line of text instead of a grid without choices. The retry button of the error
 * state calls `loadThemes` again.
 */
const Themes = ({ logic }: Props) =>
  getPageStateView(
    logic,
    () =>
      logic.themes.length === 0 ? (
        <p class={css.empty}>暂无可选背景主题</p>
      ) : (
        <Radios class={css.grid} aria-label="主题" isFinal data-key="my_live_room_theme_grid">
          {logic.themes.map((theme) => (
            <ThemeCard key={theme.id} logic={logic} theme={theme} />
          ))}
        </Radios>
      ),
    { errorActionLabel: '重新加载', errorOnPressed: () => void logic.loadThemes() },
  )

/**
 * The background is preferred as the picture, and the cover is used when the background is blank.
 * If both are blank the image gets an empty URL, for which `placeholderForBlank` is set. Whether
 * the card is selected is asked of the logic at each drawing, so the radio and its badge can't
 * disagree.
 */
const ThemeCard = ({ logic, theme }: Props & { readonly theme: LiveRoomThemeOption }) => (
  <Radio
    class={css.theme}
    isSelected={logic.isSelected(theme)}
    data-key={`my_live_room_theme_card_${theme.id}`}
    onClick={() => logic.selectTheme(theme)}
  >
    <HomeNetworkImage
      url={theme.backgroundUrl.trim() || theme.coverUrl.trim()}
      width="100%"
      height="100%"
      placeholderStyle="voice"
      placeholderForBlank
    />
    <span class={css.name}>{theme.name}</span>
    {logic.isSelected(theme) && (
      <i class={css.badge} data-key="my_live_room_theme_selected_badge">
        <LineIcon path="m6 12.5 4 4L18.5 8" size={14} />
      </i>
    )}
  </Radio>
)
