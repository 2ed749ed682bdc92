/*
 * Shows what a search found in two tabs, skills and people, with the current tab kept in the
 * page's logic. Each tab turns the state of its own list into a busy, empty, error or filled view.
 * When a tab has nothing, it falls back to the shared nothing-found section, which may recommend
 * companions. Skill groups are drawn as a whole, while people go through a paged list that
 * supplies the scroller.
 */
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { StateBusyWidget } from '../../lib_base/widgets/state/view_state_widget'
import type { SearchPageLogic } from '../../logic/search/search_page_logic'
import type { SearchResults } from '../../logic/search/search_results'
import { SearchTab } from '../../model/search/search_route_args'
import { ListTabsView } from '../common/list/list_tabs_view'
import { PagedListView } from '../common/list/paged_list_view'
import { PersonList } from '../common/social/person_list'
import { NothingFound } from './search_recommendations'
import css from './search_result_section.module.css'
import { SearchSkillRow } from './search_skill_row'
import { SearchUserRow } from './search_user_row'

interface ResultsProps {
  /**
   * The tabs receive logic.switchTab as a plain function reference, detached from the logic. If it
   * uses "this", it has to be bound or an arrow function.
   */
  readonly logic: SearchPageLogic
  readonly results: SearchResults
}

/** What a keyword finds: skills and, one page further, people. */
export const SearchResultSection = (props: ResultsProps) => (
  <section class={css.section} data-key="search_result_section">
    <ListTabsView
      tabs={{ current: props.logic.currentTab, select: props.logic.switchTab }}
      labels={SearchTab}
      keyPrefix="search"
      pagerKey="search_result_page_view"
      paneKeys={{ skills: 'search_skill_panel_page', users: 'search_user_panel_page' }}
      pane={(tab) => (tab === 'skills' ? <Skills {...props} /> : <Users {...props} />)}
    />
  </section>
)

/**
 * The nothing-found element serves two cases: the state view's own empty state, and a state that
 * counts as filled although the results hold zero groups. Without the second check an empty box
 * would be drawn.
 */
function Skills({ logic, results }: ResultsProps) {
  const nothing = <NothingFound logic={logic} results={results} dataKey="search_skill_empty" />
  const found = () =>
    results.skillGroups.length === 0 ? (
      nothing
    ) : (
      <div class={css.groups} data-key="search_skill_panel">
        {results.skillGroups.map(({ id, name, skills }) => (
          <section key={id} data-key={`search_skill_group_${id}`}>
            <h2 class={css.title}>{name}</h2>
            <div class={css.card}>
              {skills.map((skill) => (
                <SearchSkillRow key={skill.id} skill={skill} onTap={() => void logic.openSkill(skill)} />
              ))}
            </div>
          </section>
        ))}
      </div>
    )
  // The state comes from logic.skillGroups, but the groups drawn come from the results passed in,
  // so that a panel fading away keeps its own. The content is passed as a function, which leaves
  // it to the state view whether the rows are built.
  return getPageStateView(logic.skillGroups, found, {
    busyWidget: <StateBusyWidget dataKey="search_skill_loading" />,
    emptyWidget: nothing,
    errorActionLabel: '重新加载',
    // This reloads just the skill groups, whereas the error button on the people tab submits the
    // whole search again.
    errorOnPressed: () => void logic.skillGroups.load(),
  })
}

/**
 * Pulling to refresh is turned off here. The rows are drawn inside a function because PersonList
 * needs the scroller that PagedListView hands to it.
 */
const Users = ({ logic, results }: ResultsProps) => (
  <PagedListView
    list={results.users}
    canRefresh={false}
    states={{
      emptyWidget: <NothingFound logic={logic} results={results} dataKey="search_user_empty" />,
      // After an error it searches for what the field says by now.
      errorOnPressed: () => logic.submitSearch(),
    }}
    dataKey="search_user_refresh"
  >
    {(scroller) => (
      <PersonList
        people={results.users.items}
        scroller={scroller}
        keyPrefix="search_user"
        render={(user) => <SearchUserRow logic={logic} user={user} keyPrefix="search_user_item" />}
      />
    )}
  </PagedListView>
)
