import type { PackageInstaller } from '../app_update/package_installer'
import type { DeviceHost } from '../device/device_host'
import type { AliyunFacePlugin } from '../face_check/aliyun_face_plugin'
import type { QuickLoginSdk } from '../one_click/quick_login_sdk'
import type { AlipaySdk, WechatPaySdk } from '../payment/payment_sdks'
import type { DouyinSdk, QqSdk, WechatSdk } from '../third_party_login/login_sdks'

/**
 * How the app and the Android shell that shows it talk.
 *
 * The shell puts a message port on the window as `appShell`, as WebViewCompat.addWebMessageListener does, for the
 * app's own origin. It answers the main frame alone: other pages of that origin may open in frames. The app leaves by
 * `window.close()`.
 */
export interface ShellPort {
  /** A `ShellCall` as JSON; before one with a file, that file's bytes. */
  postMessage(message: string | ArrayBuffer): void
  /** Gets a `ShellMessage` as JSON. */
  onmessage: ((event: { readonly data: string }) => void) | null
}

/**
 * One call of a kit's method. Kits, methods, arguments and answers are those of the interfaces named here. The app
 * waits for each answer, however long it takes.
 */
export interface ShellCall {
  readonly id: number
  readonly kit: keyof ShellKits
  readonly method: string
  /** An argument that is a file is null here. */
  readonly args: readonly unknown[]
}

export type ShellMessage =
  /** The call's answer; nothing for a method without one. */
  | { readonly id: number; readonly answer?: unknown }
  /** The call has failed, with the kit's own code and words. For a kit or method that isn't there it is "missing". */
  | { readonly id: number; readonly error: { readonly code: string; readonly message?: string } }
  /** What a kit tells by itself: an event of its `events`. */
  | { readonly kit: keyof ShellKits; readonly event: unknown }

/** Other companies' kits, which exist for phones alone. */
export interface PhoneKits {
  readonly wechat: WechatSdk & WechatPaySdk
  readonly qq: QqSdk
  readonly douyin: DouyinSdk
  readonly alipay: AlipaySdk
  /** 易盾's kit. The `uiConfig` that it gets names pictures which the shell brings. */
  readonly quickLogin: QuickLoginSdk
  readonly faceCheck: AliyunFacePlugin
}

/** Everything that a shell can offer. What it leaves out is missing in the app, or done in the browser's way. */
export interface ShellKits extends PhoneKits {
  readonly installer: PackageInstaller
  readonly device: DeviceHost
}
