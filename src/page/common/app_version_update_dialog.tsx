/*
 * Turns the answer of a version check into texts and flags, and shows them in a plain alert
 * dialog. The builder function comes first: its output is what the show function takes. From there
 * hasDownloadUrl and forceUpdate decide which buttons appear, and the value given to route.close
 * is the result.
 */
import { launchWebURL } from '../../lib_base/ext/launch_web_url'
import type { Route } from '../../lib_base/routers/route'
import { XAlertDialog } from '../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import type { AppVersionCheckUpdateResult } from '../../model/system/app_version_check_update'

export type AppVersionUpdateDialogResult = 'acknowledged' | 'deferred' | 'installStarted'

interface AppVersionUpdateDialogData {
  readonly title: string
  readonly message: string
  readonly forceUpdate: boolean
  readonly downloadUrl: string
  readonly hasDownloadUrl: boolean
}

export function buildAppVersionUpdateDialogData(
  currentVersion: string,
  result: AppVersionCheckUpdateResult,
): AppVersionUpdateDialogData {
  // Uses || rather than ??, so an empty text gets the default as well as a missing one. The title
  // below follows the same rule.
  const content = result.updateContent || '请升级到最新版本，获得更稳定的使用体验。'
  // With 1.2.0 installed and 1.3.0 found, the message starts with "v1.2.0 → v1.3.0" and the
  // content follows on the next line. The "v" is added here, so the names should come without it.
  return {
    title: result.updateTitle || '发现新版本',
    message: `v${currentVersion} → v${result.latestVersionName}\n${content}`,
    forceUpdate: result.forceUpdate,
    downloadUrl: result.downloadUrl,
    hasDownloadUrl: result.downloadUrl !== '',
  }
}

/** Shows the newer version. One that must be installed keeps the dialog open. */
export async function showAppVersionUpdateDialog(
  page: Route,
  data: AppVersionUpdateDialogData,
): Promise<AppVersionUpdateDialogResult> {
  const result = await XDialog.showCustom<AppVersionUpdateDialogResult>({
    page,
    barrierDismissible: false,
    builder: (route) => (
      <XAlertDialog
        title={data.title}
        message={data.message}
        actions={
          data.hasDownloadUrl
            ? [
                ...(data.forceUpdate
                  ? []
                  : [
                      {
                        text: '稍后再说',
                        variant: 'dialogSecondary' as const,
                        onPressed: () => route.close('deferred'),
                      },
                    ]),
                {
                  text: '立即更新',
                  variant: 'dialogPrimary',
                  // Opens the address but doesn't close the route, so the dialog stays up after
                  // the tap and the caller goes on waiting.
                  onPressed: () => void launchWebURL(data.downloadUrl),
                },
              ]
            : [{ text: '知道了', variant: 'dialogPrimary', onPressed: () => route.close('acknowledged') }]
        }
      />
    ),
  })
  return result ?? 'deferred'
}
