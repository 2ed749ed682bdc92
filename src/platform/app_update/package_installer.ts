/** What became of a package that the app handed over. */
export type InstallHandOff = 'installerOpened' | 'packageSaved'

/** The system's way to install a newer version of the app. */
export interface PackageInstaller {
  /** Asks the user whether this app may install others. */
  requestInstallPermission(): Promise<boolean>
  install(file: Blob, fileName: string): Promise<InstallHandOff>
}

/** A page can't start the installer. The browser keeps the package among the downloads, where a tap opens it. */
export const browserPackageInstaller: PackageInstaller = {
  requestInstallPermission: async () => true,
  async install(file, fileName) {
    const url = URL.createObjectURL(file)
    const link = document.createElement('a')
    link.href = url
    link.download = fileName
    link.click()
    // The browser reads it only after this.
    setTimeout(() => URL.revokeObjectURL(url), 60_000)
    return 'packageSaved'
  },
}
