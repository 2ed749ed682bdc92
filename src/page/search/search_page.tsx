/*
 * Lays out the search page: an app bar with the keyword field and a submit button, and below it
 * one panel that changes with the state of the search. The field writes into the logic's keyword
 * controller, the button submits it, and the body reads back which panel to show and the results
 * to fill it with. The logic is the only state, and the field, button and panels share it.
 */
import { definePage } from '../../lib_base/routers/page_entry'
import { CrossFade } from '../../lib_base/widgets/basic/cross_fade'
import { SearchPageLogic } from '../../logic/search/search_page_logic'
import { SearchRouteArgs } from '../../model/search/search_route_args'
import { CommonAppBar } from '../common/bars/common_app_bar'
import { SearchField } from '../common/search/search_field'
import { SearchHistoryPanel } from './search_history_panel'
import css from './search_page.module.css'
import { SearchRecommendationPanel } from './search_recommendations'
import { SearchResultSection } from './search_result_section'

export const searchPage = definePage({
  // The raw route arguments go through tryParse first, so the logic receives its result and not
  // the untyped value.
  create: (route) => new SearchPageLogic(SearchRouteArgs.tryParse(route.args)),
  view: ({ logic }) => (
    <main class={css.page} data-key="search_page">
      <CommonAppBar
        appBarKey="search_app_bar"
        backButtonKey="search_back_button"
        titleSpacing={10}
        title={
          <SearchField
            controller={logic.keyword}
            placeholder="请输入昵称/ID/游戏技能"
            enterKeyHint="done"
            boxKey="search_input_field"
            dataKey="search_input"
            clearKey="search_clear_button"
          />
        }
        actions={<SubmitButton logic={logic} />}
      />
      <Body logic={logic} />
    </main>
  ),
})

interface SearchProps {
  readonly logic: SearchPageLogic
}

/**
 * The text is trimmed only to decide whether the button works: "  " becomes '' and disables it, as
 * an empty field does. The text itself isn't changed here.
 */
const SubmitButton = ({ logic }: SearchProps) => (
  <button
    type="button"
    class={css.submit}
    data-ink=""
    data-key="search_submit_button"
    disabled={logic.keyword.text.trim() === ''}
    onClick={() => logic.submitSearch()}
  >
    搜索
  </button>
)

/** Each panel is drawn with its own results, so that it keeps them while it fades away. */
function Body({ logic }: SearchProps) {
  // The fade follows the panel's name alone. New results under the same name update the content in
  // place, because CrossFade gets an unchanged value.
  const { panel, results, history } = logic
  return (
    <CrossFade of={panel} class={css.body}>
      <div class={css.panel} data-key={`search_${panel}_state`}>
        {results && <SearchResultSection logic={logic} results={results} />}
        {panel === 'history' && <SearchHistoryPanel logic={logic} history={history} />}
        {panel === 'recommendation' && <SearchRecommendationPanel logic={logic} />}
      </div>
    </CrossFade>
  )
}
