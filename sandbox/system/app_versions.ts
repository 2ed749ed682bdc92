import type { Sandbox } from '../core/sandbox'

/** The newest version of the app. There is an update for every older one. */
const initial = () => ({
  latestVersionCode: 1,
  latestVersionName: '1.0.0',
  forceUpdate: false,
  updateTitle: '',
  updateContent: '',
  downloadUrl: '',
  fileSize: 0,
  md5: '',
})

export class AppVersions {
  readonly slice

  constructor(sandbox: Sandbox) {
    this.slice = sandbox.world.slice('app_version', initial)
  }

  publish(version: Partial<ReturnType<typeof initial>>): void {
    Object.assign(this.slice.data, version)
    this.slice.save()
  }

  check(versionCode: unknown): object {
    const latest = this.slice.data
    const hasUpdate = latest.latestVersionCode > Number(versionCode || 0)
    return { ...latest, hasUpdate, forceUpdate: hasUpdate && latest.forceUpdate }
  }
}
