/*
 * Draws one companion of the list as a single large button, with the avatar beside three lines of
 * facts. The wording of the online state, level, tags, voice length and price comes ready-made
 * from the item, and the card decides which parts to show and how to split them. The small
 * components below it draw the level badge, the voice pill and the price. Tapping is passed up to
 * the owner of the list.
 */
import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import type { SkillCompanionListItem } from '../../model/skill_companion/skill_companion_list_models'
import { HomeNetworkImage } from '../common/images/home_network_image'
import { GenderMark } from './gender_mark'
import css from './skill_companion_card.module.css'

interface SkillCompanionCardProps {
  readonly companion: SkillCompanionListItem
  readonly onTap: () => void
}

/** A companion: who they are, whether they are online, and what they charge. */
export function SkillCompanionCard({ companion, onTap }: SkillCompanionCardProps) {
  const { userId, companionSkillId, displayName, online } = companion
  // The text depends on the current time, so it is worked out afresh when the card renders and
  // doesn't advance on its own. An empty text drops the label altogether.
  const onlineText = companion.displayOnlineText(Date.now())
  return (
    <button
      type="button"
      class={css.card}
      data-ink=""
      data-key={`skill_companion_card_${userId}_${companionSkillId}`}
      onClick={() => onTap()}
    >
      <HomeNetworkImage
        url={companion.avatarUrl}
        width={80}
        height={80}
        borderRadius={10}
        placeholderStyle="avatar"
        placeholderLabel={displayName}
        errorKeySuffix={`skill_companion_avatar_${userId}`}
        placeholderForBlank
      />
      <span class={css.facts}>
        <span class={css.line}>
          <b class={css.name}>{displayName}</b>
          <GenderMark gender={companion.gender} />
          {onlineText && (
            <span class={css.online} data-online={online || undefined}>
              {onlineText}
            </span>
          )}
        </span>
        <span class={css.badges}>
          <LevelBadge text={companion.displayLevelBadgeText} />
          {companion.displayTags.map((tag) => (
            <span
              key={tag}
              class={css.tag}
              data-zodiac={zodiacs.has(tag) || undefined}
              data-key={`skill_companion_info_badge_${tag}`}
            >
              {tag}
            </span>
          ))}
        </span>
        <span class={css.line}>
          {companion.voiceDurationText === '' ? (
            <span class={css.signature}>{companion.signature || '这个人很神秘，还没有填写简介'}</span>
          ) : (
            <VoicePill text={companion.voiceDurationText} />
          )}
          <Price text={companion.displayPriceText} />
        </span>
      </span>
    </button>
  )
}

/**
 * Tags found here are marked with data-zodiac so that the styles can tell them apart. The match is
 * on the exact text, so a tag with other wording or extra spaces counts as an ordinary one.
 */
const zodiacs: ReadonlySet<string> = new Set(
  '白羊座 金牛座 双子座 巨蟹座 狮子座 处女座 天秤座 天蝎座 射手座 摩羯座 水瓶座 双鱼座'.split(' '),
)

const LevelBadge = ({ text }: { readonly text: string }) => (
  <span class={css.level} data-key={`skill_companion_level_badge_${text}`}>
    <LoadAssetImage url="assets/live_room/icons/audio_room_level_gold_icon.webp" width={15} height={14} />
    {text}
  </span>
)

/**
 * Heights of the bars in the voice picture, which is 16 high; a larger number would be cut off.
 */
const barHeights = [8, 12, 16, 10, 14, 8, 12]

/**
 * Stands in place of the signature when the companion has a voice duration. Bars are 4 apart and
 * centred vertically: the first, 8 high, starts at x 1 and y 4, and the seventh starts at x 25 and
 * ends at 27, just inside the width of 28. More bars would need a wider picture.
 */
const VoicePill = ({ text }: { readonly text: string }) => (
  <span class={css.voice}>
    <svg width="28" height="16" viewBox="0 0 28 16" aria-hidden="true">
      {barHeights.map((height, at) => (
        <rect key={at} x={1 + at * 4} y={(16 - height) / 2} width="2" height={height} rx="1" />
      ))}
    </svg>
    <span>{text}</span>
  </span>
)

/**
 * Sets the amount in bold and the unit after it in plain type. For 30/局 the slash is at 2, so 30
 * is bold and /局 follows with its slash.
 */
function Price({ text }: { readonly text: string }) {
  const slash = text.indexOf('/')
  // Without a slash the whole text is bold and the second slice is empty. Using -1 directly would
  // cut off the last character instead.
  const end = slash < 0 ? text.length : slash
  return (
    <span class={css.price}>
      <b>{text.slice(0, end)}</b>
      {text.slice(end)}
    </span>
  )
}
