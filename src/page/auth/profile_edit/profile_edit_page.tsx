/*
 * Lets the user change photos, nickname, voice introduction, introduction and age, and publishes
 * them together. The rows hold nothing themselves: they show what ProfileEditLogic has and pass
 * edits back to it, and the route is there for whatever must open above the page. Flags on the
 * current user tell which parts are in review. A text in review becomes read-only and the voice
 * row answers with a toast, while the age row has no such state.
 */
import type { ComponentChildren } from 'preact'
import { openSheet } from '../../../lib_base/routers/open_page'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { maxIntroduction, maxNickname } from '../../../logic/auth/profile_edit/profile_draft'
import { ProfileEditLogic } from '../../../logic/auth/profile_edit/profile_edit_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import { ReviewTag } from '../review_tag'
import css from './profile_edit_page.module.css'
import { ProfilePhotoGrid } from './profile_photo_grid'

export const profileEditPage = definePage({
  create: () => new ProfileEditLogic(),
  view: ProfileEditPage,
})

/**
 * Rows that open a sheet or an editor need the route as its owner; the two text fields take the
 * logic alone.
 */
interface Props {
  readonly logic: ProfileEditLogic
  readonly route: Route
}

function ProfileEditPage({ logic, route }: Props) {
  const publish = async () => {
    // The page closes only on success, so after a failed attempt the user is still here with the
    // edits. The true given to close lets the opener know that the profile was published.
    if (await logic.publish()) route.close(true)
  }
  // While publishing, the whole content is inert, so no draft can be edited from here under a
  // running request. The publish button lies outside it, in the app bar, and shows the progress
  // itself.
  return (
    <main class={css.page} data-key="profile_edit_page">
      <CommonAppBar
        appBarKey="profile_edit_app_bar"
        title={<span data-key="profile_edit_title">编辑资料</span>}
        actions={
          <XButton
            variant="primaryGradient"
            class={css.publish}
            text="发布"
            loading={logic.isPublishing}
            dataKey="profile_edit_publish_button"
            onPressed={() => void publish()}
          />
        }
      />
      <div class={css.content} inert={logic.isPublishing}>
        <p class={css.tip} data-key="profile_edit_reorder_tip">
          ※ 长按照片可拖动排序
        </p>
        <ProfilePhotoGrid logic={logic} route={route} />
        <NicknameField logic={logic} />
        <VoiceRow logic={logic} route={route} />
        <IntroductionField logic={logic} />
        <AgeRow logic={logic} route={route} />
      </div>
    </main>
  )
}

function NicknameField({ logic }: Pick<Props, 'logic'>) {
  // A review locks the field but leaves it in place, so the name can still be read. The length
  // limit is the constant the setup step uses too, so a name that fits there also fits here.
  const isInReview = logic.currentUser.isNicknameReviewPending
  return (
    <div class={css.row} data-key="profile_edit_nickname_field">
      <span class={css.label}>昵称：</span>
      <XTextField
        controller={logic.nicknameController}
        class={css.nickname}
        label="昵称"
        placeholder="请输入昵称"
        maxLength={maxNickname}
        readOnly={isInReview}
        enterKeyHint="done"
        dataKey="profile_edit_nickname_input"
      />
      {isInReview && <ReviewTag keyPrefix="profile_edit" />}
    </div>
  )
}

function VoiceRow({ logic, route }: Props) {
  // The review takes precedence over the draft: with both, the look is 'waiting'. Without a
  // review, a draft gives 'set' and none gives 'missing'.
  const isInReview = logic.currentUser.isVoiceSignatureReviewPending
  return (
    <ChoiceRow
      label="语音介绍："
      look={isInReview ? 'waiting' : logic.voice.draft ? 'set' : 'missing'}
      dataKey="profile_edit_voice_row"
      onTap={() => {
        // The row stays tappable during a review so that a tap can explain why nothing opens; a
        // disabled button would give no answer.
        if (isInReview) logic.showProfileReviewPendingToast('语音介绍')
        else void logic.voice.edit(route)
      }}
    >
      {logic.voiceReviewDisplayText}
    </ChoiceRow>
  )
}

function IntroductionField({ logic }: Pick<Props, 'logic'>) {
  // Besides the tag, a hint tells the user that the text in the field is the previous one and not
  // the one being reviewed. Read-only keeps that older text from being taken as the start of a new
  // edit.
  const isInReview = logic.currentUser.isIntroductionReviewPending
  return (
    <div class={css.introduction} data-key="profile_edit_introduction_field">
      <div class={css.heading}>
        <span class={css.label}>个人简介：</span>
        {isInReview && <ReviewTag keyPrefix="profile_edit" />}
      </div>
      {isInReview && (
        <p class={css.reviewHint} data-key="profile_edit_introduction_review_hint">
          审核中，当前展示上次内容
        </p>
      )}
      <XTextField
        controller={logic.introductionController}
        class={css.text}
        lines={4}
        label="个人简介"
        placeholder="介绍一下自己，让更多人认识你"
        maxLength={maxIntroduction}
        readOnly={isInReview}
        counterKey="profile_edit_introduction_counter"
        dataKey="profile_edit_introduction_input"
      />
    </div>
  )
}

function AgeRow({ logic, route }: Props) {
  const pickBirthDate = async () => {
    // Read at the moment of the tap, so reopening the picker uses the logic's current starting
    // date and not one from an earlier render.
    const initialDate = logic.birthDatePickerInitialDate
    const date = await openSheet('/common/birth-date-picker', { initialDate }, { page: route })
    // Leaving the picker without a choice gives no date, and the birth date then stays as it was.
    if (date) logic.setBirthDate(date)
  }
  return (
    <ChoiceRow
      label="年龄："
      look={logic.birthDate ? undefined : 'missing'}
      dataKey="profile_edit_age_row"
      onTap={() => void pickBirthDate()}
    >
      {logic.ageDisplayText}
    </ChoiceRow>
  )
}

interface ChoiceRowProps {
  readonly label: string
  /**
   * With undefined the data-look attribute is left off, so the value keeps its plain style, as the
   * age does once a birth date is set.
   */
  readonly look: 'waiting' | 'set' | 'missing' | undefined
  readonly dataKey: string
  readonly onTap: () => void
  readonly children: ComponentChildren
}

/**
 * The whole row is one button, so label, value and arrow form a single tap area. The arrow
 * function around onTap keeps the click event from being passed to it.
 */
const ChoiceRow = ({ label, look, dataKey, onTap, children }: ChoiceRowProps) => (
  <button type="button" class={css.row} data-ink="" data-key={dataKey} onClick={() => onTap()}>
    <span class={css.label}>{label}</span>
    <span class={css.value} data-look={look}>
      {children}
    </span>
    <span class={css.chevron}>
      <LineIcon path={forwardPath} size={18} />
    </span>
  </button>
)
