/*
 * Lets a new user pick a gender and a birth date during profile setup. Both choices go straight
 * into the shared `logic`, and the cards draw what they read back from it, so the component holds
 * no copy of either value. The date comes from a sheet opened over `route`, and the same route
 * carries the tip dialog that follows a choice of gender.
 */
import { useRef } from 'preact/hooks'
import { openSheet } from '../../../lib_base/routers/open_page'
import { localDateText } from '../../../lib_base/util/date_time'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import type { Gender } from '../../../model/user/user_enums'
import { ProfileBirthDateFieldCard } from '../../common/birth_date/profile_birth_date_field_card'
import { GenderCards } from '../../common/gender/gender_cards'
import css from './basic_info_step.module.css'
import { ProfileSetupGenderTipDialog } from './gender_tip_dialog'
import type { StepProps } from './profile_setup_page'
import { ProfileSetupStepIntro } from './step_intro'

export function ProfileSetupBasicInfoStep({ logic, route }: StepProps) {
  const hasShownTip = useRef(false)
  const selectGender = (gender: Gender) => {
    logic.selectGender(gender)
    // The ref outlives redraws without causing one, so the tip opens for the first choice only.
    // Changing from one gender to the other still reaches the logic but opens nothing; a fresh
    // mount of the step starts over.
    if (hasShownTip.current) return
    hasShownTip.current = true
    void ProfileSetupGenderTipDialog.show(route)
  }
  const selectBirthDate = async () => {
    // Month 0 is January: in 2025, with nothing chosen yet, the picker starts at 1 January 2005 in
    // local time.
    const usual = new Date(new Date().getFullYear() - 20, 0, 1)
    const initialDate = logic.selectedBirthDate ?? usual
    const date = await openSheet('/common/birth-date-picker', { initialDate }, { page: route })
    // A sheet that ends without a date leaves the earlier choice as it was.
    if (date) logic.selectBirthDate(date)
  }
  const { selectedGender, selectedBirthDate } = logic
  return (
    <section data-key="profile_setup_basic_step">
      <ProfileSetupStepIntro icon={personIcon} title="请选择你的性别和生日" />
      <div class={css.genders}>
        <GenderCards keyPrefix="profile_setup" selected={selectedGender} onSelect={selectGender} />
      </div>
      <p class={css.note}>*注册成功后性别不可修改</p>
      <ProfileBirthDateFieldCard
        dataKey="profile_setup_birth_date_field"
        label="生日"
        value={selectedBirthDate && localDateText(selectedBirthDate)}
        placeholder="请选择你的生日"
        onTap={selectBirthDate}
      />
    </section>
  )
}

export const personIcon = <LoadImage url="assets/auth/profile_setup/person_icon.png" width={24} height={24} />
