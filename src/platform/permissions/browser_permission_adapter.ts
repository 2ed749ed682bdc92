import {
  type AppPermissionPlatformAdapter,
  type PermissionStatus,
  type PermissionStatuses,
  PermissionUnavailableError,
  type SystemPermission,
} from './app_permission_platform_adapter'

const statuses: Readonly<Record<PermissionState, PermissionStatus>> = {
  granted: 'granted',
  prompt: 'denied',
  denied: 'permanentlyDenied',
}

/** A browser asks once for a site; after a refusal only its own settings can change the answer. */
export const browserPermissionAdapter: AppPermissionPlatformAdapter = {
  async getStatuses(permissions) {
    const found = new Map<SystemPermission, PermissionStatus>()
    for (const permission of permissions) found.set(permission, await statusOf(permission))
    return found
  },

  async request(permissions) {
    const devices = permissions.filter((permission) => permission !== 'notification')
    const allowed = devices.length > 0 && (await openDevices(devices))
    if (permissions.includes('notification')) await globalThis.Notification?.requestPermission()
    const now = await browserPermissionAdapter.getStatuses(permissions)
    return allowed ? withGranted(now, devices) : now
  },

  // The system's picker hands over what the user picks, and nothing else, so there is nothing to ask.
  getPhotoLibraryState: async () => 'authorized',
  requestPhotoLibrary: async () => 'authorized',

  // No page may open the browser's settings.
  openSettings: async () => false,
}

async function statusOf(permission: SystemPermission): Promise<PermissionStatus> {
  if (permission === 'notification') {
    const answer = globalThis.Notification?.permission ?? 'denied'
    return statuses[answer === 'default' ? 'prompt' : answer]
  }
  // Asking says why there is no device to be had; the state of an open connection only says "denied".
  if (!navigator.mediaDevices) return 'denied'
  try {
    const { state } = await navigator.permissions.query({ name: permission as PermissionName })
    return statuses[state]
  } catch {
    // Not every browser tells; asking will show.
    return 'denied'
  }
}

/** Has the browser ask by opening the devices for a moment. */
async function openDevices(devices: readonly SystemPermission[]): Promise<boolean> {
  if (!navigator.mediaDevices) {
    throw new PermissionUnavailableError('当前连接不安全，浏览器不允许使用相机和麦克风')
  }
  const [video, audio] = [devices.includes('camera'), devices.includes('microphone')]
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video, audio })
    for (const track of stream.getTracks()) track.stop()
    return true
  } catch (error) {
    const { name } = error as DOMException
    if (name === 'NotAllowedError') return false
    const missing = video && audio ? '相机或麦克风' : video ? '相机' : '麦克风'
    if (name === 'NotFoundError') throw new PermissionUnavailableError(`未找到可用的${missing}`)
    if (name === 'NotReadableError') throw new PermissionUnavailableError(`${missing}正被其他应用使用`)
    throw error
  }
}

/** Some browsers allow it for this once and don't say so afterwards. */
const withGranted = (now: PermissionStatuses, granted: readonly SystemPermission[]): PermissionStatuses =>
  new Map([...now, ...granted.map((permission) => [permission, 'granted'] as const)])
