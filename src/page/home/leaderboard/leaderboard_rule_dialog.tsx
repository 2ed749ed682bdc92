import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { XDialogShell } from '../../../lib_base/widgets/dialog/x_dialog_shell'
import type { LeaderboardRuleDialogData } from '../../../model/home/leaderboard_models'
import css from './leaderboard_rule_dialog.module.css'

const page = (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M6 3.5h12v17H6zM9 8.5h6M9 12h6M9 15.5h3.5"
      fill="none"
      stroke="currentColor"
      stroke-width="2"
      stroke-linecap="round"
      stroke-linejoin="round"
    />
  </svg>
)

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
            <XDialogGradientIcon icon={page} />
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
