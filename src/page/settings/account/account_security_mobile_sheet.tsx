/*
 * Runs the bottom sheet in which a user enters a mobile number and a code to bind or change the
 * account's number. One logic object is created per opening, shared by the sheet and its fields,
 * and closed once the sheet is gone. The sheet first shows the current number masked, if the logic
 * says so, and swaps it for an input when tapped. Confirming closes the sheet only when the
 * submission succeeds.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { digitsOf } from '../../../lib_base/util/characters'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { AccountMobileLogic } from '../../../logic/settings/account_mobile_logic'
import type { AccountSecurityPageLogic } from '../../../logic/settings/account_security_page_logic'
import { MobileCodeForm, MobileField, MobileText } from '../../common/mobile/mobile_code_form'
import { SheetTitle } from '../../common/sheets/sheet_title'
import css from './account_security_mobile_sheet.module.css'

/** Binds a number to the account, or another one in its place. Settles when the sheet is gone. */
export async function showAccountSecurityMobileSheet(
  page: Route,
  { users, gateway, mobileBound }: AccountSecurityPageLogic,
): Promise<void> {
  // The mode is fixed here, from whether a number is bound at the time of opening.
  const logic = new AccountMobileLogic({ mode: mobileBound ? 'change' : 'bind', users, gateway })
  await XDialog.showBottomSheet({
    page,
    // The logic is made outside the builder, so that building the sheet again keeps the number and
    // code entered so far.
    builder: (route) => <AccountSecurityMobileSheet logic={logic} route={route} />,
  })
  // Runs only after the sheet has gone, however it was dismissed, because the call above is
  // awaited. Closing it earlier would end the logic while the sheet still uses it.
  logic.close()
}

interface Props {
  readonly logic: AccountMobileLogic
}

function AccountSecurityMobileSheet({ logic, route }: Props & { readonly route: Route }) {
  // A falsy result leaves the sheet open with its input, so the user can correct it and try again.
  const submit = async () => {
    if (await logic.submit()) route.close()
  }
  return (
    <XBottomDialogSheet
      surfaceKey="account_security_mobile_sheet"
      showDragHandle={false}
      borderRadius="10px 10px 0 0"
      headerPadding={{}}
      header={
        <div class={css.header}>
          <SheetTitle title={logic.title} closeKey="account_security_mobile_sheet_close_button" />
        </div>
      }
    >
      <MobileCodeForm
        mobile={
          logic.showsCurrentMobile ? (
            <MobileText
              text={logic.maskedCurrentMobile}
              dataKey="account_security_mobile_current_field"
              onTap={() => {
                // The change makes the sheet draw the input in place of the masked text. Since
                // that input is newly mounted, its effect runs and finds isEditing already true.
                logic.isEditing = true
              }}
            />
          ) : (
            <EditedMobile logic={logic} />
          )
        }
        code={logic.codeController}
        codeKey="account_security_mobile_code_input"
        codeFilter={digitsOf}
        sendKey="account_security_mobile_send_code_button"
        sendLabel={logic.isWaitingForNextCode ? <b>{logic.sendCodeLabel}</b> : logic.sendCodeLabel}
        canSend={logic.canSendCode}
        isSendQuiet={!logic.canSendCode}
        onSend={() => logic.sendCode()}
        confirm={
          <XButton
            variant="primaryGradient"
            width="100%"
            dataKey="account_security_mobile_confirm"
            text={logic.isSubmitting ? '确定中...' : '确定'}
            disabled={!logic.canSubmit}
            onPressed={() => void submit()}
          />
        }
      />
    </XBottomDialogSheet>
  )
}

/** The field for a new number. The old one is selected, so that typing replaces it. */
function EditedMobile({ logic }: Props) {
  const field = useRef<HTMLInputElement | null>(null)
  // The empty dependency list limits this to the mount. If it ran after every render, each typed
  // digit would be selected and then replaced by the next. A layout effect runs once the element
  // is in the document and before the browser paints, so the field appears already selected.
  useLayoutEffect(() => {
    // The input can also be there without a tap on the masked number, and then it takes no focus
    // by itself.
    if (!logic.isEditing) return
    // Keeps the browser from scrolling the input into view, which it would do on focus by default.
    field.current?.focus({ preventScroll: true })
    field.current?.select()
  }, [])
  return (
    <MobileField
      dataKey="account_security_mobile_input"
      controller={logic.mobileController}
      filter={digitsOf}
      fieldRef={(element) => {
        // Receives null when the input is removed, which is why the calls above use "?.".
        field.current = element as HTMLInputElement | null
      }}
    />
  )
}
