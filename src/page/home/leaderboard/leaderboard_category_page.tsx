/*
 * Draws one board: its title picture, the choice of period, the ranked rows and the user's own
 * rank. The chosen period belongs to the shared LeaderboardLogic, so switching it on one board
 * switches it on its neighbours too. The period picks the entries, own rank and status out of the
 * category, while the logic says whether the board is idle or in another state. getPageStateView
 * then turns that state into the list or a message with a retry button.
 */
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import type { LeaderboardLogic } from '../../../logic/home/leaderboard/leaderboard_logic'
import { leaderboardNames } from '../../../model/home/leaderboard_boards'
import type { LeaderboardPeriod } from '../../../model/home/leaderboard_enums'
import type { LeaderboardCategoryContent } from '../../../model/home/leaderboard_models'
import { LineIcon } from '../../common/icons/line_icon'
import css from './leaderboard_category_page.module.css'
import { LeaderboardEntryTile } from './leaderboard_entry_tile'
import { showLeaderboardRuleDialog } from './leaderboard_rule_dialog'
import { LeaderboardSelfRankCard } from './leaderboard_self_rank_card'

/**
 * The index is there to tell the data-keys of the side-by-side boards apart. Off the front,
 * rule_button on board 2 becomes leaderboard_rule_button_page_2; in front it is
 * leaderboard_rule_button.
 */
interface LeaderboardCategoryPageProps {
  readonly logic: LeaderboardLogic
  readonly category: LeaderboardCategoryContent
  readonly index: number
  readonly isCurrent: boolean
}

/**
 * Sets the order of the buttons. The values also pick the part of the category to show, so they
 * must match its field names.
 */
const periods: readonly LeaderboardPeriod[] = ['daily', 'weekly']

export function LeaderboardCategoryPage(props: LeaderboardCategoryPageProps) {
  const { logic, category, index, isCurrent } = props
  // Only the board in front is found by plain names.
  const keyOf = (name: string) => `leaderboard_${name}${isCurrent ? '' : `_page_${index}`}`
  // switchPeriod is taken off the logic here and must work without being called on it.
  const { args, selectedPeriod, switchPeriod } = logic
  const { type, ruleDialog } = category
  const { entries, selfRank, status } = category[selectedPeriod]
  // In a voice room the rows show scores instead of gaps, and the card with the user's own rank is
  // left out.
  const isRoom = args.preset === 'liveRoom'
  // The wording comes from the route's args, while daily and weekly stay the inner names. The
  // data-keys of the period buttons hold the wording, so they change with it.
  const labels = { daily: args.primaryPeriodLabel, weekly: args.secondaryPeriodLabel }
  // The state is asked for this category and not for the one in front, so neighbouring boards can
  // be in different states.
  const board = { state: logic.stateOf(category), viewStateError: undefined }
  // Any state but idle makes the board fill the sheet and gives it a data-key with the state's
  // name. Rows are keyed by position, so a switch of period fills the existing rows with new
  // people. An empty board has two messages, as a ranking still being settled may yet get entries.
  return (
    <section class={css.page} inert={!isCurrent} data-key={`leaderboard_page_${type}`}>
      <LoadAssetImage
        class={css.hero}
        url={`assets/home/leaderboard/${type}-header-bg.webp`}
        dataKey={keyOf(`hero_title_${type}`)}
      />
      <h1 class={css.title}>{leaderboardNames[type]}</h1>
      <div class={css.sheet} data-key={keyOf('content_background')}>
        <div class={css.bar}>
          <Radios class={css.periods} data-second={selectedPeriod === 'weekly' || undefined}>
            {periods.map((period) => (
              <Radio
                key={period}
                isSelected={period === selectedPeriod}
                data-key={keyOf(`period_tab_${labels[period]}`)}
                onClick={() => switchPeriod(period)}
              >
                {labels[period]}
              </Radio>
            ))}
          </Radios>
          {ruleDialog.sections.length > 0 && (
            <button
              type="button"
              class={css.rules}
              data-key={keyOf('rule_button')}
              onClick={() => void showLeaderboardRuleDialog(ruleDialog)}
            >
              <LineIcon path="M12 7.5v5.5M12 16.5h.01M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0Z" size={15} />
              榜单规则
            </button>
          )}
        </div>
        <div
          class={css.board}
          data-fills={board.state !== 'idle' || undefined}
          data-key={board.state === 'idle' ? undefined : `leaderboard_${board.state}_state`}
        >
          {getPageStateView(
            board,
            () => (
              <ol class={css.list}>
                {entries.map((entry, at) => (
                  <LeaderboardEntryTile key={at} entry={entry} isRoom={isRoom} />
                ))}
              </ol>
            ),
            {
              emptyMessage: status === 'settling' ? '榜单结算中，请稍后查看' : '暂无上榜用户',
              errorMessage: '榜单加载失败，请稍后重试',
              errorActionLabel: '重试',
              // Reloads the board the logic holds as current. Boards off the front are inert, so
              // the button can't be tapped on one of them.
              errorOnPressed: () => void logic.loadCurrentLeaderboard(),
            },
          )}
        </div>
        {selfRank && !isRoom && <LeaderboardSelfRankCard selfRank={selfRank} keyOf={keyOf} />}
      </div>
    </section>
  )
}
