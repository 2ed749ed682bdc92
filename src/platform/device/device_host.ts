/** What only the app's host knows of the device and of the installed app. Undefined where it can't tell. */
export interface DeviceHost {
  getAndroidId(): Promise<string | undefined>
  /** The advertising id. Asked for only after the user accepted the privacy policy. */
  getOaid(): Promise<string | undefined>
  /** The channel that the app was installed from. */
  getInstallChannel(): Promise<string | undefined>
  /** When the app was built. */
  getPkgDate(): Promise<string | undefined>
  setPrivacyConsentAccepted(): Promise<void>
  getDeviceInfo(): Promise<DeviceInfo>
  getPackageInfo(): Promise<PackageInfo>
}

export interface DeviceInfo {
  readonly systemVersion?: string
  readonly model?: string
  readonly brand?: string
  readonly androidSdkInt?: number
}

export interface PackageInfo {
  readonly appName: string
  readonly packageName: string
  readonly version: string
  readonly buildNumber: string
}
