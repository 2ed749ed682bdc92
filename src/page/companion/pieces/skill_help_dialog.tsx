import type { ComponentChild } from 'preact'
import type { Route } from '../../../lib_base/routers/route'
import { XAlertDialog } from '../../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { LineIcon } from '../../common/icons/line_icon'

interface SkillHelpDialogOptions {
  readonly title: string
  /** Beside the title, drawn as a `LineIcon` is. */
  readonly iconPath: string
  readonly content: ComponentChild
  /** "companion_skill_level_example" gives "…_dialog" and "…_confirm". */
  readonly dataKey: string
  /** The page that asks; the top one when left out. */
  readonly page?: Route
}

/** Explains something about skills. True when the companion has confirmed it by the button. */
export const showSkillHelpDialog = ({ title, iconPath, content, dataKey, page }: SkillHelpDialogOptions) =>
  XDialog.showCustom<boolean>({
    page,
    barrierLabel: title,
    dismissValue: false,
    builder: (route) => (
      <XAlertDialog
        surfaceKey={`${dataKey}_dialog`}
        width={335}
        title={title}
        headerIcon={<XDialogGradientIcon icon={<LineIcon path={iconPath} size={14} />} />}
        barrierDismissible
        showCloseButton
        onClose={() => route.close(false)}
        content={content}
        actions={[
          {
            text: '我知道了',
            variant: 'dialogPrimary',
            dataKey: `${dataKey}_confirm`,
            onPressed: () => route.close(true),
          },
        ]}
      />
    ),
  })
