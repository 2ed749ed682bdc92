/*
 * Draws the setup step in which the user picks an avatar and a nickname. An avatar can come from
 * the gallery or from the suggestions; both ways go through the logic, and selectedAvatarUrl then
 * decides both the large picture and which suggestion is ticked. The nickname lives in a
 * controller owned by the logic, so a fresh suggestion can replace the text without this view
 * passing it along. Avatar and nickname have separate review states, each with its own tag.
 */
import { Radio, Radios } from '../../../lib_base/widgets/basic/choices'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { Spinner } from '../../../lib_base/widgets/basic/spinner'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { maxNickname } from '../../../logic/auth/profile_edit/profile_draft'
import type { ProfileSetupLogic } from '../../../logic/auth/profile_setup_logic'
import { ReviewTag } from '../review_tag'
import css from './avatar_nickname_step.module.css'
import { personIcon } from './basic_info_step'
import { CheckBadge } from './check_badge'
import { ProfileSetupAvatarImage } from './profile_setup_avatar_image'
import type { StepProps } from './profile_setup_page'
import { ProfileSetupStepIntro } from './step_intro'

/**
 * The line under the avatar has an order: the review notice first, then the logic's hint, then the
 * general invitation. The || lets an empty hint fall through to the invitation, which ?? would
 * not. With aria-live, a change of this line is read out without moving the focus.
 */
export const ProfileSetupAvatarNicknameStep = ({ logic, route }: StepProps) => (
  <section data-key="profile_setup_avatar_step">
    <ProfileSetupStepIntro
      dataKey="profile_setup_avatar_header"
      icon={personIcon}
      title="请设置你的头像和昵称"
    />
    <div class={css.card} data-key="profile_setup_avatar_recommend_card">
      <MainAvatar logic={logic} onTap={() => logic.pickAvatarFromGallery(route)} />
      <p class={css.hint} aria-live="polite">
        {logic.isAvatarReviewPending
          ? '头像审核中，当前展示上次内容'
          : logic.avatarHint || '上传头像或选择一个'}
      </p>
      <Suggestions logic={logic} />
    </div>
    <NicknameField logic={logic} />
  </section>
)

/**
 * The picture as a whole is the upload button and gets its name from aria-label; the camera is
 * decoration and hidden from assistive technology. The review tag does not disable it, so a tap
 * still reaches the logic.
 */
const MainAvatar = ({ logic, onTap }: { logic: ProfileSetupLogic; onTap: () => void }) => (
  <button
    type="button"
    class={css.main}
    data-key="profile_setup_upload_avatar_button"
    aria-label="上传头像"
    onClick={() => onTap()}
  >
    <ProfileSetupAvatarImage
      dataKey="profile_setup_main_avatar"
      url={logic.selectedAvatarUrl}
      diameter={104}
    />
    <svg class={css.camera} viewBox="0 0 30 30" aria-hidden="true">
      <path d="M9.5 11.5h2l1.3-2h4.400l1.3 2h2a1.5 1.5 0 0 1 1.5 1.5v6a1.5 1.5 0 0 1-1.5 1.5h-11a1.5 1.5 0 0 1-1.5-1.5v-6a1.5 1.5 0 0 1 1.5-1.5z" />
      <circle cx="15" cy="15.8" r="2.5" />
    </svg>
    {logic.isAvatarReviewPending && <ReviewTag class={css.avatarTag} keyPrefix="profile_setup" />}
  </button>
)

function Suggestions({ logic }: { logic: ProfileSetupLogic }) {
  // The spinner shows only while there is nothing else to show: a reload keeps the old suggestions
  // in view, and a finished load without results leaves the row empty.
  const { isLoading, items } = logic.suggestions
  return (
    <Radios class={css.suggestions} aria-label="推荐头像" data-key="profile_setup_avatar_suggestions_row">
      {isLoading && items.length === 0 ? (
        <Spinner />
      ) : (
        items.map(({ avatar }, index) => {
          // Only the suggestion's side is trimmed, so the match depends on selectedAvatarUrl
          // having no blanks around it. Without the trim, a suggestion of " a.png" would not be
          // ticked after "a.png" was stored. The tap still hands over the untrimmed value.
          const isSelected = avatar.trim() === logic.selectedAvatarUrl
          // The index in the key keeps keys distinct when the same picture is suggested twice;
          // both copies then show as selected, since the comparison is by URL.
          return (
            <Radio
              key={`${avatar}${index}`}
              class={css.suggestion}
              aria-label={`推荐头像${index + 1}`}
              isSelected={isSelected}
              onClick={() => logic.selectAvatarSuggestion(avatar)}
            >
              <ProfileSetupAvatarImage url={avatar} diameter={46} />
              {isSelected && <CheckBadge class={css.check} isSelected />}
            </Radio>
          )
        })
      )}
    </Radios>
  )
}

/**
 * In review the field is read-only and the tag takes the place of the refresh button, so neither
 * typing nor a new suggestion can replace the name from here. Otherwise the button is disabled
 * while the logic has another action running.
 */
const NicknameField = ({ logic }: { logic: ProfileSetupLogic }) => (
  <div class={css.nickname} data-key="profile_setup_nickname_card">
    <LoadImage url="assets/auth/profile_setup/nickname_field_icon.png" width={24} height={24} />
    <span class={css.label}>昵称</span>
    <XTextField
      class={css.field}
      dataKey="profile_setup_nickname_field"
      placeholder="请输入昵称"
      maxLength={maxNickname}
      enterKeyHint="done"
      readOnly={logic.isNicknameReviewPending}
      controller={logic.nicknameController}
    />
    {logic.isNicknameReviewPending ? (
      <ReviewTag class={css.nicknameTag} keyPrefix="profile_setup" />
    ) : (
      <button
        type="button"
        class={css.refresh}
        data-key="profile_setup_nickname_refresh_button"
        disabled={logic.isActionBusy}
        onClick={() => logic.refreshNicknameSuggestion()}
      >
        <LoadImage url="assets/auth/profile_setup/nickname_refresh_icon.png" width={14} height={14} />
        换一个
      </button>
    )}
  </div>
)
