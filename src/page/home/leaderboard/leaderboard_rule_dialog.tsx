import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { XDialogShell } from '../../../lib_base/widgets/dialog/x_dialog_shell'
import type { LeaderboardRuleDialogData } from '../../../model/home/leaderboard_models'
import { documentPath, LineIcon } from '../../common/icons/line_icon'
import css from './leaderboard_rule_dialog.module.css'

/** How a board counts. */
export const showLeaderboardRuleDialog = ({ title, sections, confirmLabel }: LeaderboardRuleDialogData) =>
  XDialog.showCustom({
    builder: (route) => (
      <XDialogShell
        width={335}
        surfaceKey="leaderboard_rule_dialog"
        closeButtonKey="leaderboard_rule_dialog_bottom_close"
        barrierDismissible
        showCloseButton
        onClose={() => route.close()}
      >
        <div class={css.rules}>
          <header>
            <XDialogGradientIcon icon={<LineIcon path={documentPath} size={14} />} />
            <h2>{title}</h2>
          </header>
          <div class={css.sections}>
            {sections.map((section, at) => (
              <section key={section.title}>
                <h3 data-key={`leaderboard_rule_dialog_section_title_${at}`}>{section.title}</h3>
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
            text={confirmLabel}
            dataKey="leaderboard_rule_dialog_confirm"
            onPressed={() => route.close()}
          />
        </div>
      </XDialogShell>
    ),
  })
