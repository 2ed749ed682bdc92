/*
 * Builds the dialog that explains how a leaderboard counts and shows it through XDialog. The rule
 * data supplies the title, the sections and the button text, plus a style that is compared once
 * and then drives each difference between the room look and the default one. The confirm button
 * and the shell's onClose both end in the same call on the dialog's route.
 */
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { XDialogShell } from '../../../lib_base/widgets/dialog/x_dialog_shell'
import type { LeaderboardRuleDialogData } from '../../../model/home/leaderboard_models'
import { documentPath, LineIcon } from '../../common/icons/line_icon'
import css from './leaderboard_rule_dialog.module.css'

/** How a board counts. A voice room says it in fewer colours. */
export function showLeaderboardRuleDialog(rules: LeaderboardRuleDialogData): Promise<unknown> {
  const { title, sections, confirmLabel } = rules
  // Any style other than 'liveRoom' gives the default look: the header icon is drawn, section
  // titles have no leading dash, and the button is handed no height or radius.
  const isRoom = rules.style === 'liveRoom'
  // Both ways out call close with no argument, so the result does not tell a caller which was
  // used. A rule line is a triple whose middle part is bold: ['Send ', '10', ' gifts'] reads "Send
  // 10 gifts" with 10 in bold.
  return XDialog.showCustom({
    builder: (route) => (
      <XDialogShell
        class={isRoom ? css.room : undefined}
        width={335}
        surfaceKey="leaderboard_rule_dialog"
        closeButtonKey="leaderboard_rule_dialog_bottom_close"
        barrierDismissible
        showCloseButton
        onClose={() => route.close()}
      >
        <div class={css.rules}>
          <header>
            {!isRoom && <XDialogGradientIcon icon={<LineIcon path={documentPath} size={14} />} />}
            <h2>{title}</h2>
          </header>
          <div class={css.sections}>
            {sections.map((section, at) => (
              <section key={at}>
                <h3 data-key={`leaderboard_rule_dialog_section_title_${at}`}>
                  {isRoom && '- '}
                  {section.title}
                </h3>
                {section.items.map(([text, highlighted, rest], line) => (
                  <p key={line}>
                    {text}
                    {highlighted && <b>{highlighted}</b>}
                    {rest}
                  </p>
                ))}
              </section>
            ))}
          </div>
          <XButton
            variant="dialogPrimary"
            width="100%"
            height={isRoom ? 52 : undefined}
            borderRadius={isRoom ? 12 : undefined}
            text={confirmLabel}
            dataKey="leaderboard_rule_dialog_confirm"
            onPressed={() => route.close()}
          />
        </div>
      </XDialogShell>
    ),
  })
}
