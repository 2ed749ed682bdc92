/*
 * Compares the installed version with the newest one in a dialog and resolves with how it ended.
 * The exported function passes its data to XDialog, whose builder renders the component with the
 * dialog's route. The component creates one AppVersionUpdateLogic and reads the button text, the
 * working state, the right to defer and the error text from it at each render. Both buttons call
 * into that logic, and its callback closes the route with the result.
 */
import { useState } from 'preact/hooks'
import type { Route } from '../../../lib_base/routers/route'
import { XAlertDialog } from '../../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import {
  type AppVersionUpdateDialogResult,
  AppVersionUpdateLogic,
} from '../../../logic/common/app_version_update_logic'
import type { AppVersionUpdateDialogData } from '../../../model/system/app_version_update_dialog_data'
import css from './app_version_update_dialog.module.css'

/** Shows the newer version, and updates the app. Only its buttons close it, and one that must be installed stays. */
export async function showAppVersionUpdateDialog(
  page: Route,
  data: AppVersionUpdateDialogData,
): Promise<AppVersionUpdateDialogResult> {
  const result = await XDialog.showCustom<AppVersionUpdateDialogResult>({
    page,
    barrierDismissible: false,
    barrierLabel: data.title,
    builder: (route) => <AppVersionUpdateDialog route={route} data={data} />,
  })
  // A dialog that ends without a result counts as put off, so callers need no case for null or
  // undefined.
  return result ?? 'deferred'
}

/**
 * Drawn in currentColor, so the arrow takes its colour from the element that holds it.
 */
const arrow = (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path
      d="M12 20V5m-6.5 6L12 4.5 18.5 11"
      fill="none"
      stroke="currentColor"
      stroke-width="3"
      stroke-linecap="round"
      stroke-linejoin="round"
    />
  </svg>
)

/**
 * data.forceUpdate picks just the style of the hint here. Whether the button for later exists is
 * up to logic.canDefer, so the two have to agree in the logic.
 */
function AppVersionUpdateDialog({ route, data }: { route: Route; data: AppVersionUpdateDialogData }) {
  // The initializer runs once, at mount, so later renders keep the same logic and its progress.
  // Built in the body, it would start afresh at each render. Data passed in later does not reach
  // it.
  const [logic] = useState(() => route.own(new AppVersionUpdateLogic(data, (result) => route.close(result))))
  return (
    <XAlertDialog
      title={data.title}
      headerIcon={<XDialogGradientIcon icon={arrow} />}
      content={
        <div class={css.content}>
          <dl class={css.versions}>
            <Version label="当前版本" name={data.currentVersion} />
            <Version label="最新版本" name={data.latestVersion} isNew />
          </dl>
          <p class={data.forceUpdate ? css.alert : css.hint}>{data.hint}</p>
          <h3 class={css.heading}>更新内容</h3>
          <div class={css.lines}>
            {data.contentLines.map((line, index) => (
              <p key={index}>{line}</p>
            ))}
          </div>
          {logic.errorText !== '' && (
            <p class={css.alert} data-key="app_version_update_error">
              {logic.errorText}
            </p>
          )}
        </div>
      }
      actions={[
        ...(logic.canDefer
          ? [{ text: '稍后再说', variant: 'dialogSecondary' as const, onPressed: logic.defer }]
          : []),
        {
          text: logic.primaryText,
          variant: 'dialogPrimary',
          disabled: logic.isWorking,
          onPressed: logic.goOn,
          dataKey: 'app_version_update_primary_button',
        },
      ]}
    />
  )
}

const Version = ({ label, name, isNew }: { label: string; name: string; isNew?: boolean }) => (
  <div class={css.version}>
    <dt>{label}</dt>
    <dd class={isNew ? css.latest : undefined}>{name}</dd>
  </div>
)
