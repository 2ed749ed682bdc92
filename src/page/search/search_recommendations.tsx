/*
 * Draws recommended companions under a message, for two cases: nothing has been searched for yet,
 * or a search came back empty. Both cases choose the users and the message and hand them to one
 * shared scrolling section. That section leaves out the heading and the list when it gets no
 * users, so the message can stand alone.
 */
import type { ComponentChild } from 'preact'
import { useRef } from 'preact/hooks'
import { StateEmptyWidget } from '../../lib_base/widgets/state/view_state_widget'
import type { SearchPageLogic } from '../../logic/search/search_page_logic'
import type { SearchResults } from '../../logic/search/search_results'
import type { SearchRecommendedUser } from '../../model/search/search_users'
import { PersonList } from '../common/social/person_list'
import css from './search_recommendations.module.css'
import { SearchUserRow } from './search_user_row'

interface RecommendationsProps {
  readonly logic: SearchPageLogic
}

/** Companions to look at before anything is searched for. */
export const SearchRecommendationPanel = ({ logic }: RecommendationsProps) => (
  <Recommendations logic={logic} users={logic.recommendedUsers} dataKey="search_recommendation_panel">
    {logic.recommendedUsers.length === 0 && (
      // This shows late, as recommendations may be on their way.
      <div class={`${css.empty} ${css.late}`} data-key="search_recommendation_empty">
        <StateEmptyWidget message="暂无推荐内容" />
      </div>
    )}
  </Recommendations>
)

/**
 * Companions are added only when the list of people is in the state 'empty'. In any other state,
 * for instance when a skill search found nothing but people were found, an empty array is passed
 * and just the message shows.
 */
interface NothingFoundProps extends RecommendationsProps {
  readonly results: SearchResults
  /**
   * Names both the scrolling box and the message in it: 'search_skill_empty' also yields
   * 'search_skill_empty_state'.
   */
  readonly dataKey: string
}

/** Says that nothing was found. When no people were found either, it recommends companions. */
export const NothingFound = ({ logic, results, dataKey }: NothingFoundProps) => (
  <Recommendations
    logic={logic}
    users={results.users.state === 'empty' ? logic.recommendedUsers : []}
    dataKey={dataKey}
  >
    <div class={css.empty} data-key={`${dataKey}_state`}>
      <StateEmptyWidget message="没有找到你想要的结果" />
    </div>
  </Recommendations>
)

interface SectionProps extends RecommendationsProps {
  readonly users: readonly SearchRecommendedUser[]
  readonly dataKey: string
  /** Stands above the companions. */
  readonly children: ComponentChild
}

/**
 * The heading and the list appear together or not at all, depending on whether there are users.
 */
function Recommendations({ logic, users, dataKey, children }: SectionProps) {
  // The element doesn't exist yet during the first render. PersonList therefore gets a function
  // that reads the ref when called, and not its value at render time, which would be null.
  const scroller = useRef<HTMLDivElement>(null)
  return (
    <div ref={scroller} class={css.scroller} data-key={dataKey}>
      {children}
      {users.length > 0 && (
        <>
          <h2 class={css.title} data-key="search_recommendation_title">
            推荐陪玩师
          </h2>
          <PersonList
            people={users}
            scroller={() => scroller.current}
            keyPrefix="search_recommend"
            render={(user) => <SearchUserRow logic={logic} user={user} keyPrefix="search_recommend_item" />}
          />
        </>
      )}
    </div>
  )
}
