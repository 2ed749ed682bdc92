/*
 * Shows a companion's total score and its metrics, with ways to the guide and to the score of a
 * single skill. The state is held by `CompanionScoreLogic`: `getPageStateView` decides whether the
 * body or another page state is drawn, and the body reads the score from the logic. Pulling down
 * and the retry button both go through `refreshPage`.
 */
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { CompanionScoreLogic } from '../../../logic/companion/companion_score_logic'
import type { CompanionScoreResp } from '../../../model/companion/companion_score_resp'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import { showCompanionScoreGuideSheet } from './score_guide_sheet'
import { CompanionScoreMetricSection } from './score_metric_section'
import css from './score_page.module.css'
import { showCompanionScoreSkillSheet } from './score_skill_sheet'

interface Props {
  readonly logic: CompanionScoreLogic
}

/**
 * The score is passed beside the logic because `logic.score` may be missing. The view checks it
 * once, and the parts below can rely on it.
 */
interface ScoreProps extends Props {
  readonly score: CompanionScoreResp
}

export const companionScorePage = defineCompanionPage({
  create: () => new CompanionScoreLogic(),
  view: ({ logic }) => (
    <main class={pieces.page} data-key="companion_score_page">
      <CommonAppBar
        appBarKey="companion_score_app_bar"
        backButtonKey="companion_score_back_button"
        title={<span data-key="companion_score_title">综合评分</span>}
      />
      <div class={pieces.body}>
        {getPageStateView(logic, () => logic.score && <ScoreBody logic={logic} score={logic.score} />, {
          errorActionLabel: '重新加载',
          // The button doesn't wait for the reload, so its promise is dropped with `void`.
          errorOnPressed: () => void logic.refreshPage(),
        })}
      </div>
    </main>
  ),
})

/**
 * `refreshPage` is handed over without its object, so it has to work when called on its own. The
 * progress strip stands outside the scrolling list and stays in place while the list moves. When
 * nothing is refreshing, `data-running` becomes undefined and the attribute is left out, which a
 * style can test by its mere presence.
 */
const ScoreBody = ({ logic, score }: ScoreProps) => (
  <>
    <CommonEasyRefresh
      controller={logic.refreshController}
      onRefresh={logic.refreshPage}
      headerColor="#23c562"
      dataKey="companion_score_scroll_view"
    >
      <div class={css.list}>
        <SummaryCard logic={logic} score={score} />
        {score.metrics.map((metric, at) => (
          <CompanionScoreMetricSection key={at} metric={metric} />
        ))}
      </div>
    </CommonEasyRefresh>
    <div
      class={css.progress}
      data-running={logic.isRefreshing || undefined}
      data-key={`companion_score_refresh_${logic.isRefreshing ? 'progress' : 'idle'}`}
    />
  </>
)

/**
 * The total opens the guide and the skill's name opens the choice of skills. Neither click reads
 * an answer here: the skill sheet tells the logic itself.
 */
const SummaryCard = ({ logic, score }: ScoreProps) => (
  <section class={css.summary} data-key="companion_score_summary_card">
    <button type="button" class={css.total} data-ink="" onClick={() => void showCompanionScoreGuideSheet()}>
      <span>
        <b data-key="companion_score_total_text">{score.totalText}</b>
        <LineIcon path={forwardPath} size={22} />
      </span>
      综合评分
    </button>
    <button
      type="button"
      class={css.selector}
      data-ink=""
      data-key="companion_score_skill_selector"
      onClick={() => void showCompanionScoreSkillSheet(logic)}
    >
      <span>{logic.selectedSkillName}</span>
      <LineIcon path="m6 9.5 6 6 6-6" size={16} />
    </button>
  </section>
)
