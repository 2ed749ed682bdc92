import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { HomeProfileLogic } from '../../../logic/home/mine/home_profile_logic'
import type { UserResp } from '../../../model/user/user_resp'
import { openCompanionSpace } from '../../../service/companion/open_companion_pages'
import { AdaptiveDecoratedAvatar } from '../../common/avatar/adaptive_decorated_avatar'
import { MemberLevelEntryTapRegion } from '../../common/member/member_level_entry_tap_region'
import { showHomeProfileCompanionStatusSheet } from './companion_status_sheet'
import css from './profile_summary.module.css'

interface ProfileSummaryProps {
  readonly logic: HomeProfileLogic
  readonly isCompanion: boolean
}

/** The user as others know them. Who has no name or picture yet stays anonymous, and has no page. */
export function ProfileSummary({ logic, isCompanion }: ProfileSummaryProps) {
  const { user } = logic
  // Decides for all personal details together. When false, the avatar and frame addresses are
  // blank, the name reads '资料未完善', the ID is a row of zeros, the level counts as 0, and the review
  // tags and the ID's icon are left out.
  const isKnown = isPresentable(user)
  // Reached through the entry button alone, which is disabled unless isKnown holds, so userId is
  // not blank here.
  const openSpace = () =>
    void openCompanionSpace({ userId: user.userId, initialTab: 'profile', selfView: true })
  // Ends in a slash, so file names are appended to it directly.
  const pictures = 'assets/home/profile/'
  return (
    <section class={css.summary}>
      <button
        type="button"
        class={css.person}
        data-key="profile_summary_entry"
        aria-label="查看我的空间"
        disabled={!isKnown}
        onClick={() => openSpace()}
      />
      <span class={css.avatar} data-key="profile_avatar">
        <AdaptiveDecoratedAvatar
          scene="profileHero"
          size={70}
          avatarUrl={isKnown ? user.avatar : ''}
          name=""
          avatarFrameUrl={isKnown ? user.avatarFrame : ''}
        />
        {isKnown && user.isAvatarReviewPending && <ReviewTag />}
      </span>
      <div class={css.facts}>
        <div class={css.line}>
          <h2 class={css.name} data-key="profile_summary_nickname">
            {isKnown ? user.displayName : '资料未完善'}
          </h2>
          {isKnown && user.hasPendingProfileReview && <ReviewTag />}
          <MemberLevelEntryTapRegion
            semanticLabel="会员等级"
            dataKey={isCompanion ? 'profile_companion_level_entry' : 'profile_summary_level_entry'}
          >
            <LoadImage
              url={`${pictures}${isCompanion ? 'companion_level_badge' : 'level_badge'}.webp`}
              width={40}
              height={isCompanion ? 20 : 22}
              dataKey="profile_level_badge"
            />
            <span class={css.level} data-key="profile_summary_level_label">
              {memberTypeLabelForVipLevel(isKnown ? user.vipLevel : 0)}
            </span>
          </MemberLevelEntryTapRegion>
        </div>
        <div class={css.line}>
          <span class={css.id} data-key="profile_summary_user_id">
            ID：{isKnown ? user.userId : '0000000'}
          </span>
          {isKnown && (
            <LoadImage
              class={css.more}
              url={`${pictures}${isCompanion ? 'companion_id_action' : 'profile_status_arrow'}.png`}
              width={isCompanion ? 14 : 12}
              height={isCompanion ? 14 : 12}
              dataKey={isCompanion ? 'profile_companion_id_action_icon' : undefined}
            />
          )}
          {isCompanion && <OnlineStatusPill logic={logic} />}
        </div>
      </div>
    </section>
  )
}

/**
 * All three parts are needed. An ID of nothing but spaces counts as missing, and a name counts as
 * missing when it is undefined.
 */
const isPresentable = (user: UserResp): boolean =>
  user.userId.trim() !== '' && user.hasAvatar && user.knownName !== undefined

/**
 * Tests run from the highest threshold down, and the order matters: 12 fails the first test and
 * gives '黑金', 6 to 10 give '钻石', and anything lower gives '黄金'. A user without full details is
 * passed as 0 and so gets '黄金'.
 */
function memberTypeLabelForVipLevel(level: number): string {
  if (level >= 13) return '传奇'
  if (level >= 11) return '黑金'
  return level >= 6 ? '钻石' : '黄金'
}

/**
 * Used beside the avatar and beside the name, under separate conditions, so both can show at once.
 */
const ReviewTag = () => (
  <span class={css.review} data-key="home_profile_review_tag_审核中">
    审核中
  </span>
)

/**
 * Pairs of text and dot colour, in that order, since the pill unpacks them by position. `as const`
 * keeps them as tuples with exact types.
 */
const onlineStatuses = {
  online: ['在线', '#03c75a'],
  hidden: ['隐身', '#8b96a5'],
  unknown: ['--', '#939da9'],
} as const

function OnlineStatusPill({ logic }: Pick<ProfileSummaryProps, 'logic'>) {
  // The pair is unpacked at once, so each status the summary can hold needs an entry above; a
  // missing one would throw during render.
  const [text, color] = onlineStatuses[logic.companionStatus.summary.onlineVisibilityStatus]
  return (
    <button
      type="button"
      class={css.status}
      data-ink=""
      data-key="profile_online_status_pill"
      onClick={() => void showHomeProfileCompanionStatusSheet(logic)}
    >
      <i style={{ background: color }} data-key="profile_online_status_dot" />
      <span data-key="profile_online_status_label">{text}</span>
      <LoadImage
        url="assets/home/profile/companion_online_edit.png"
        width={14}
        height={14}
        dataKey="profile_online_status_edit_icon"
      />
    </button>
  )
}
