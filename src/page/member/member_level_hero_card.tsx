/*
 * Draws the card at the top of the level page from one response: member type with its badge,
 * progress bar, and points. The badge is found from words in the member type and used twice, large
 * as a watermark and small beside the title. ProgressText gets the same data and writes the line
 * under the bar.
 */
import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import { formatPoints, type MemberLevelPageResp } from '../../model/member/member_level_models'
import css from './member_level_hero_card.module.css'

interface Props {
  readonly data: MemberLevelPageResp
}

const pictures = 'assets/member_level/figma_'

/**
 * Searched from the top, and the first word found in the member type wins.
 */
const badges = [
  ['传奇', 'legend'],
  ['黑金', 'black_gold'],
  ['钻石', 'diamond'],
] as const

function badgeFor(memberType: string): string {
  // A type that contains 黑金 gives badge_black_gold.png. When nothing matches, the empty array
  // leaves name undefined and the default steps in, which gives badge_gold.png.
  const [, name = 'gold'] = badges.find(([type]) => memberType.includes(type)) ?? []
  return `${pictures}badge_${name}.png`
}

/** What kind of member the user is, and how far it is to the next level. */
export function MemberLevelHeroCard({ data }: Props) {
  const badge = badgeFor(data.currentMemberType)
  // Despite its name, progressPercent is a share of 1: 0.25 fills 25% of the bar. The limits keep
  // the bar inside its frame, so 1.2 fills 100% and -0.1 fills nothing.
  const filled = Math.min(1, Math.max(0, data.progressPercent))
  return (
    <section class={css.card} data-key="member_level_hero_card">
      <LoadAssetImage url={`${pictures}card_light.png`} class={css.ground} fit="cover" />
      <LoadAssetImage
        url={badge}
        width={151}
        height={151}
        class={css.watermark}
        dataKey="member_level_watermark"
      />
      <div class={css.ribbon} data-key="member_level_current_ribbon">
        <LoadAssetImage url={`${pictures}current_level_ribbon.png`} width={84} height={28} />
        <span>当前等级</span>
      </div>
      <div class={css.title}>
        <LoadAssetImage url={badge} width={40} height={40} dataKey="member_level_medal" />
        <h2 data-key="member_level_current_type">{data.currentMemberType}</h2>
        {data.currentNumber !== '' && (
          <span class={css.number} data-key="member_level_current_number">
            {data.currentNumber}
          </span>
        )}
      </div>
      <div class={css.labels} data-key="member_level_progress_labels">
        {data.progressLabels.map((label, at) => (
          <span key={at}>{label}</span>
        ))}
      </div>
      <div class={css.bar} data-key="member_level_progress_bar">
        <div style={{ width: `${filled * 100}%` }} />
      </div>
      <ProgressText data={data} />
    </section>
  )
}

/**
 * At the highest level the points still missing and the next level's name are left out. The spaces
 * stand in string literals because JSX drops white space around line breaks.
 */
const ProgressText = ({ data }: Props) => (
  <p class={css.text} data-key="member_level_progress_text">
    当前积分：<b>{formatPoints(data.currentPoints)}</b>
    {data.highestLevel ? (
      '  已达到最高等级'
    ) : (
      <>
        {'    还需'}
        <b>{formatPoints(data.pointsToNextLevel)}</b>分升至{data.nextLevelName}
      </>
    )}
  </p>
)
