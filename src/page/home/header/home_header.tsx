/*
 * Puts the title bar, the two feature areas and the row of skills on top of each other and hands
 * them the same HomeLogic. It keeps no state and loads nothing; the sections read what they need
 * from the logic themselves. The title bar carries two picture buttons, whose taps go straight to
 * the logic's openSearch and openLeaderboard.
 */
import rankingButton from '../../../assets/home/header/ranking-button.svg?inline'
import searchButton from '../../../assets/home/header/search-button.svg?inline'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { HomeLogic } from '../../../logic/home/home_logic'
import { CommonPrimaryTabHeader } from '../../common/bars/common_text_indicator'
import { HomeCategorySection } from './home_category_section'
import css from './home_header.module.css'
import { HomeTopFeatureSection } from './home_top_feature_section'

/** What stands above the feed: the title, the features, and the skills. */
export const HomeHeader = ({ home }: { home: HomeLogic }) => (
  <div class={css.header}>
    <CommonPrimaryTabHeader
      text="首页"
      textKey="home_title"
      indicatorKey="home_title_indicator"
      trailing={
        <div class={css.actions}>
          <HeaderActionButton
            icon={searchButton}
            label="搜索"
            dataKey="home_search_button"
            onTap={home.openSearch}
          />
          <HeaderActionButton
            icon={rankingButton}
            label="排行榜"
            dataKey="home_heat_button"
            onTap={home.openLeaderboard}
          />
        </div>
      }
    />
    <HomeTopFeatureSection home={home} />
    <HomeCategorySection home={home} />
  </div>
)

/**
 * The button shows a picture without words, so label is what a screen reader says.
 */
interface HeaderActionButtonProps {
  readonly icon: string
  readonly label: string
  readonly dataKey: string
  readonly onTap: () => void
}

/**
 * Calls onTap with no arguments, so the click event never reaches the logic's methods. These are
 * handed over as bare functions and must therefore work without being called on their object.
 */
const HeaderActionButton = ({ icon, label, dataKey, onTap }: HeaderActionButtonProps) => (
  <button
    type="button"
    class={css.action}
    data-key={dataKey}
    data-ink=""
    aria-label={label}
    onClick={() => onTap()}
  >
    <LoadImage url={icon} width={38} height={38} />
  </button>
)
