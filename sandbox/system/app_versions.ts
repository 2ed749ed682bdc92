import type { Sandbox } from '../core/sandbox'
import { type AppPackage, makeAppPackage } from './app_package'

const ownPackage = '/media/packages/latest.apk'

/** The newest version of the app. There is an update for every older one. */
const initial = () => ({
  latestVersionCode: 1,
  latestVersionName: '1.0.0',
  forceUpdate: false,
  updateTitle: '',
  updateContent: '',
  downloadUrl: ownPackage,
  /** Left blank, these two are those of the package that the sandbox makes. */
  fileSize: 0,
  md5: '',
})

export class AppVersions {
  readonly stored
  readonly #packages = new Map<string, AppPackage>()

  constructor(sandbox: Sandbox) {
    this.stored = sandbox.world.value('app_version', initial)
  }

  publish(version: Partial<ReturnType<typeof initial>>): void {
    this.stored.value = { ...this.stored.value, ...version }
  }

  check(versionCode: unknown): object {
    const latest = this.stored.value
    const hasUpdate = latest.latestVersionCode > Number(versionCode || 0)
    if (!hasUpdate) return { ...latest, hasUpdate, forceUpdate: false }
    const { bytes, md5 } = latest.downloadUrl === ownPackage ? this.package : { bytes: '', md5: '' }
    return { ...latest, hasUpdate, fileSize: latest.fileSize || bytes.length, md5: latest.md5 || md5 }
  }

  get package(): AppPackage {
    const { latestVersionName } = this.stored.value
    const made = this.#packages.get(latestVersionName) ?? makeAppPackage(latestVersionName)
    this.#packages.set(latestVersionName, made)
    return made
  }
}
