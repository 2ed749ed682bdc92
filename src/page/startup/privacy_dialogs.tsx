import type { ComponentChild } from 'preact'
import type { Route } from '../../lib_base/routers/route'
import { Device } from '../../lib_base/service/device'
import { XAlertDialog } from '../../lib_base/widgets/dialog/x_alert_dialog'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { XDialogGradientIcon } from '../../lib_base/widgets/dialog/x_dialog_gradient_icon'
import { openPrivacyPolicy, openUserAgreement } from '../../service/agreement/open_agreement'
import css from './privacy_dialogs.module.css'

/** Asks for the consent without which nothing is read or sent. True when the user gives it. */
export const showPrivacyDialog = (page: Route): Promise<boolean> =>
  ask(page, {
    label: '隐私政策弹窗',
    acceptText: '同意',
    isLong: true,
    content: (
      <>
        <p>
          亲爱的用户，感谢您信任并使用{Device.appName}
          。为了更好地保护您的权益，同时遵守相关监管要求，请仔细阅读并确认以下内容。
        </p>
        <p>
          请阅读
          <Agreements />
          ，了解我们如何收集、使用和保护您的信息。
        </p>
        <p>1. 我们会遵循正当、合法、必要的原则收集和使用基础信息，用于账号、安全、服务匹配和问题排查。</p>
        <p>
          2.
          基于您的授权，我们可能在具体功能中申请相机、相册、麦克风、通知、设备信息等权限；您可以拒绝或在系统设置中关闭授权。
        </p>
        <p>3. 当您主动更新应用时，我们可能使用应用内下载和安装权限完成更新包下载与安装。</p>
        <p>
          4.
          未经您的同意，我们不会将您的个人信息共享给第三方，法律法规另有规定或为提供必要服务所需的情形除外。
        </p>
      </>
    ),
  })

/** Asks once more. Without the consent the app can't be used. */
export const showPrivacyDeclineDialog = (page: Route): Promise<boolean> =>
  ask(page, {
    label: '隐私政策拒绝确认弹窗',
    acceptText: '同意并继续',
    content: (
      <>
        <p>您需要同意隐私政策和用户协议后才能继续使用本应用。如您不同意，很遗憾我们无法为您提供服务。</p>
        <p class={css.apart}>
          您可以继续阅读完整版协议：
          <Agreements />。
        </p>
      </>
    ),
  })

const Agreements = () => (
  <>
    <Link text="《用户协议》" onTap={openUserAgreement} />和
    <Link text="《隐私政策》" onTap={openPrivacyPolicy} />
  </>
)

const Link = ({ text, onTap }: { text: string; onTap: () => void }) => (
  <button type="button" class={css.link} onClick={() => onTap()}>
    {text}
  </button>
)

const shield = (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M12 1 3 5v6c0 5.55 3.84 10.74 9 12 5.16-1.26 9-6.45 9-12V5z" fill="currentColor" />
    <path d="M12 11v6M12 7.5v.1" stroke="#2fc96a" stroke-width="2.4" stroke-linecap="round" />
  </svg>
)

async function ask(
  page: Route,
  options: {
    readonly label: string
    readonly acceptText: string
    readonly isLong?: boolean
    readonly content: ComponentChild
  },
): Promise<boolean> {
  const accepted = await XDialog.showCustom<boolean>({
    page,
    barrierDismissible: false,
    barrierLabel: options.label,
    builder: (route) => (
      <XAlertDialog
        title={`欢迎来到${Device.appName}`}
        headerIcon={<XDialogGradientIcon icon={shield} />}
        content={<div class={`${css.content} ${options.isLong ? css.long : ''}`}>{options.content}</div>}
        actions={[
          { text: '拒绝', variant: 'dialogSecondary', onPressed: () => route.close(false) },
          { text: options.acceptText, variant: 'dialogPrimary', onPressed: () => route.close(true) },
        ]}
      />
    ),
  })
  return accepted === true
}
