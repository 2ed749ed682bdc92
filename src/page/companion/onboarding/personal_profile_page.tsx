/*
 * Shows the form for the applicant's avatar, nickname, gender, birth date and mobile number. The
 * values live in logic.profile and logic.mobile, not in the components: what a sheet returns is
 * written there, and the rows read it back. The button in the footer saves the profile and, once
 * that succeeds, puts the skill form in this page's place. While saving runs, the fields are inert
 * and the button is disabled.
 */
import { openPageInstead, openSheet } from '../../../lib_base/routers/open_page'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { LONGEST_NICKNAME } from '../../../logic/companion/onboarding/onboarding_profile'
import { ProfileSetupPrimaryButton } from '../../common/buttons/profile_setup_primary_button'
import { forwardPath, LineIcon } from '../../common/icons/line_icon'
import pieces from '../pieces/pieces.module.css'
import { showCompanionOnboardingBindMobileSheet } from './bind_mobile_sheet'
import type { OnboardingPageProps } from './define_onboarding_page'
import { showCompanionOnboardingGenderSheet } from './gender_sheet'
import { defineOnboardingFormPage, GuideHeader, RejectReasonCard } from './onboarding_form_page'
import { CompanionOnboardingStepActionPill } from './onboarding_pieces'
import { OnboardingBody } from './onboarding_scaffold'
import css from './personal_profile_page.module.css'

/**
 * The wrapper loads the state when there is none yet and leaves when the profile step can't be
 * edited, so the view below does neither. It also holds off leaving while savingPersonalProfile is
 * true, which lets save() decide where to go next.
 */
export const companionOnboardingPersonalProfilePage = defineOnboardingFormPage('成为陪玩师', (props) => (
  <CompanionOnboardingPersonalProfileView {...props} />
))

/** Who the applicant is to others. */
function CompanionOnboardingPersonalProfileView({ logic, route }: OnboardingPageProps) {
  const { profile } = logic
  const save = async () => {
    // Moves on only when the save reports success; otherwise the applicant stays on this form. The
    // skill form takes the place of this page instead of lying on top of it, so back from there
    // does not lead here.
    if (await profile.savePersonalProfile())
      void openPageInstead('/companion/onboarding/profile', undefined, route)
  }
  const pickGender = async () => {
    // A result without a value writes nothing, so the gender picked earlier stays.
    const gender = await showCompanionOnboardingGenderSheet(route, profile)
    if (gender) profile.selectedGender = gender
  }
  const pickBirthDate = async () => {
    // Read at the tap and not while rendering, so the picker starts from what the profile holds at
    // that moment.
    const initialDate = profile.birthDatePickerInitialDate
    const date = await openSheet('/common/birth-date-picker', { initialDate }, { page: route })
    // The date goes through a method of the profile, whereas the gender is assigned directly.
    // Without a date there is no call, and the earlier one stays.
    if (date) profile.selectProfileBirthDate(date)
  }
  return (
    <OnboardingBody
      dataKey="companion_onboarding_personal_profile_page"
      bottom={
        <ProfileSetupPrimaryButton
          dataKey="companion_onboarding_personal_profile_next_button"
          label={profile.savingPersonalProfile ? '保存中...' : '下一题'}
          enabled={!profile.savingPersonalProfile && !profile.uploadingAvatar}
          onTap={() => void save()}
        />
      }
    >
      <RejectReasonCard logic={logic} />
      <GuideHeader picture="personal_profile_cat_figma" size={81} title="填写个人资料" />
      {/* What would change while it is being saved would be lost. */}
      <div class={css.form} inert={profile.savingPersonalProfile}>
        <AvatarCard logic={logic} route={route} />
        <div class={`${pieces.card} ${css.row}`}>
          <span>昵称：</span>
          <XTextField
            controller={profile.nicknameController}
            class={css.value}
            label="昵称"
            isKept
            placeholder="请输入昵称"
            maxLength={LONGEST_NICKNAME}
            enterKeyHint="done"
            dataKey="companion_onboarding_nickname_input"
          />
        </div>
        <ProfileFieldRow
          label="性别："
          value={profile.genderText}
          isMissing={!profile.selectedGender}
          dataKey="companion_onboarding_gender_field"
          onTap={() => void pickGender()}
        />
        <ProfileFieldRow
          label="年龄："
          value={profile.ageText}
          isMissing={!profile.selectedBirthDate}
          dataKey="companion_onboarding_age_field"
          onTap={() => void pickBirthDate()}
        />
        <MobileCard logic={logic} route={route} />
      </div>
    </OnboardingBody>
  )
}

/**
 * The first picture shows what is wanted, the other three what is not: too revealing, a
 * celebrity's picture, and blurred. The label is not drawn as text; it becomes the aria-label, so
 * it is all that a screen reader can tell of the picture. The picture's name is also the list key
 * and must stay unique.
 */
const examples = [
  { picture: 'avatar_example_standard_figma', label: '标准头像' },
  { picture: 'avatar_example_exposure_item_figma', label: '过分暴露' },
  { picture: 'avatar_example_fake_item_figma', label: '名人假图' },
  { picture: 'avatar_example_blur_figma', label: '模糊不清' },
]

/**
 * The preview lies inside the button, so a tap on the picture starts the choice just as the text
 * does. While an upload runs the button is disabled, which keeps a second one from being started
 * here, and the footer's button waits for it too.
 */
function AvatarCard({ logic: { profile }, route }: OnboardingPageProps) {
  // Without an address, the camera icon is drawn at 24 by 24 in place of the 90 by 90 avatar.
  const url = profile.displayAvatarUrl
  return (
    <section class={`${pieces.card} ${css.avatar}`}>
      <h3>头像</h3>
      <p>请确保个人头像清晰、真实</p>
      <button
        type="button"
        data-key="companion_onboarding_avatar_picker"
        disabled={profile.uploadingAvatar}
        onClick={() => void profile.pickProfileAvatarFromGallery(route)}
      >
        <span class={css.preview} data-key="companion_onboarding_avatar_preview">
          {url ? (
            <LoadImage url={url} width={90} height={90} fit="cover" useOldImageOnUrlChange />
          ) : (
            <LoadImage
              url="assets/companion/onboarding/avatar_camera_icon_figma.png"
              width={24}
              height={24}
            />
          )}
        </span>
        {profile.uploadingAvatar ? '头像上传中...' : '上传头像或选择一个'}
      </button>
      <ul>
        {examples.map(({ picture, label }) => (
          <li key={picture} role="img" aria-label={label}>
            <LoadImage
              url={`assets/companion/onboarding/${picture}.webp`}
              width="100%"
              height={76}
              fit="contain"
            />
          </li>
        ))}
      </ul>
    </section>
  )
}

interface ProfileFieldRowProps {
  readonly label: string
  readonly value: string
  /**
   * Marks the value for styling through data-missing. False is turned into undefined, as Preact
   * would write a false data attribute out as "false", and a selector on the attribute alone would
   * still match it.
   */
  readonly isMissing: boolean
  readonly dataKey: string
  readonly onTap: () => void
}

/**
 * Looks like a field but is a button: it shows text and leaves the choosing to onTap. The value is
 * drawn even when isMissing is true, so the caller has to supply a text for that case as well.
 */
const ProfileFieldRow = ({ label, value, isMissing, dataKey, onTap }: ProfileFieldRowProps) => (
  <button
    type="button"
    class={`${pieces.card} ${css.row}`}
    data-ink=""
    data-key={dataKey}
    onClick={() => onTap()}
  >
    <span>{label}</span>
    <span class={css.value} data-missing={isMissing || undefined}>
      {value}
    </span>
    <LineIcon path={forwardPath} size={18} />
  </button>
)

/**
 * Shows either the bound number or the button to bind one, depending on mobileBound. The sheet
 * gets the mobile logic itself and its result is not used here, so the card changes only through
 * that logic.
 */
const MobileCard = ({ logic: { mobile }, route }: OnboardingPageProps) => (
  <section class={`${pieces.card} ${css.mobile}`}>
    <h3>绑定手机号</h3>
    <p>仅用于个人账号登录及管理，不对外展示</p>
    {mobile.mobileBound ? (
      <b>已绑定手机号：{mobile.boundMobile}</b>
    ) : (
      <CompanionOnboardingStepActionPill
        label="绑定手机"
        dataKey="companion_onboarding_personal_bind_button"
        enabled
        onTap={() => void showCompanionOnboardingBindMobileSheet(route, mobile)}
      />
    )}
  </section>
)
