/*
 * Asks for the applicant's gender in a bottom sheet and returns it to the caller. The profile
 * supplies the starting choice and says which genders may be selected, but nothing is written to
 * it here: what is done with the result is up to the caller.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { useRoute } from '../../../lib_base/routers/route_context'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { OnboardingProfile } from '../../../logic/companion/onboarding/onboarding_profile'
import type { Gender } from '../../../model/user/user_enums'
import { GenderCards } from '../../common/gender/gender_cards'
import { PickerHeader } from '../../common/picker/picker_header'
import css from './gender_sheet.module.css'

/** Undefined when the applicant leaves it as it is. */
export const showCompanionOnboardingGenderSheet = (
  page: Route,
  profile: OnboardingProfile,
): Promise<Gender | undefined> =>
  XDialog.showBottomSheet<Gender>({ page, builder: () => <GenderSheet profile={profile} /> })

function GenderSheet({ profile }: { readonly profile: OnboardingProfile }) {
  const route = useRoute()
  // A draft of the sheet's own, dropped when it is left without confirming. A tap that the profile
  // refuses leaves the earlier choice in place. Until there is a choice, `onConfirm` gets no
  // handler, so confirming can't return an empty result.
  const [gender, setGender] = useState(profile.selectedGender)
  return (
    <XBottomDialogSheet
      surfaceKey="companion_onboarding_gender_sheet"
      headerPadding={{ left: 8, top: 16, right: 8 }}
      header={
        <PickerHeader
          title="你的性别"
          confirmKey="companion_onboarding_gender_confirm_button"
          onConfirm={gender && (() => route?.close(gender))}
        />
      }
    >
      <div class={css.choice}>
        <GenderCards
          keyPrefix="companion_onboarding"
          selected={gender}
          onSelect={(chosen) => profile.canSelectGender(chosen) && setGender(chosen)}
          isSmall
        />
        <p>*提交后不可修改</p>
      </div>
    </XBottomDialogSheet>
  )
}
