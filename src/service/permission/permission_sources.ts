/*
 * Turns two different ways of asking the system into one shape, `PermissionSource`, so the service
 * can run the same steps for both. `systemPermissions` judges a list of statuses together,
 * `photoLibrarySource` a single photo state. In each, one `read` function serves both `current`
 * and `ask`, so an answer means the same before and after the question. Nothing is cached: each
 * call goes to the adapter.
 */
import type {
  AppPermissionPlatformAdapter,
  PermissionStatuses,
  PhotoLibraryKinds,
  PhotoLibraryState,
  SystemPermission,
} from '../../platform/permissions/app_permission_platform_adapter'
import type { AppPermissionRequestResult } from './app_permission_service'

/** What the system says, and what that means for the scenario. */
interface PermissionAnswer {
  readonly result: AppPermissionRequestResult
  /**
   * The raw statuses, since `result` no longer tells 'restricted' from 'permanentlyDenied' or
   * 'limited' from 'authorized'.
   */
  readonly log: string
}

/** One way to ask the system, with the words of its log lines. */
export interface PermissionSource {
  readonly wants: string
  /** Doesn't ask the user. */
  readonly current: () => Promise<PermissionAnswer>
  /**
   * May bring up the system's question, so it is called only after `current` has said 'denied'.
   */
  readonly ask: () => Promise<PermissionAnswer>
  readonly lines: {
    readonly started: string
    readonly grantedBefore: string
    readonly blockedBefore: string
    readonly granted: string
    readonly blocked: string
    readonly refused: string
    readonly failed: string
  }
}

export function systemPermissions(
  adapter: AppPermissionPlatformAdapter,
  permissions: readonly SystemPermission[],
  acceptsProvisional = false,
): PermissionSource {
  // An empty list is granted, because `every` is true when there is nothing to check. The flag
  // only makes the log say that the request was skipped.
  const isNothing = permissions.length === 0
  const read = (name: string, statuses: PermissionStatuses): PermissionAnswer => {
    const all = [...statuses.values()]
    const isGranted = all.every(
      (status) => status === 'granted' || (status === 'provisional' && acceptsProvisional),
    )
    // One blocked permission blocks the whole list, as asking again can't complete it. Camera
    // 'granted' with microphone 'denied' gives 'denied'; with microphone 'restricted' it gives
    // 'permanentlyDenied'.
    const isBlocked = all.some((status) => status === 'permanentlyDenied' || status === 'restricted')
    return {
      result: isGranted ? 'granted' : isBlocked ? 'permanentlyDenied' : 'denied',
      log: isNothing ? 'reason=no_permissions' : `${name}=${[...statuses].map(joined).join(', ')}`,
    }
  }
  return {
    wants: `permissions=[${permissions.join(', ')}]`,
    current: async () => read('currentStatuses', await adapter.getStatuses(permissions)),
    ask: async () => read('requestStatuses', await adapter.request(permissions)),
    lines: {
      started: '权限申请开始',
      grantedBefore: isNothing ? '权限申请跳过' : '权限申请已授权',
      blockedBefore: '权限申请命中永久拒绝',
      granted: '权限申请成功',
      blocked: '权限申请后永久拒绝',
      refused: '权限申请被拒绝',
      failed: '权限申请失败',
    },
  }
}

/**
 * Makes ['camera', 'denied'] into 'camera:denied' for the log.
 */
const joined = (pair: readonly [string, string]) => pair.join(':')

/**
 * Unlike the list of permissions, this asks on any platform; `platform` only goes into the log
 * line of a blocked library.
 */
export function photoLibrarySource(
  adapter: AppPermissionPlatformAdapter,
  kinds: PhotoLibraryKinds,
  platform: string,
): PermissionSource {
  const read = (state: PhotoLibraryState): PermissionAnswer => {
    // The user picks from what the app may see, so some of the photos are as good as all.
    if (state === 'authorized' || state === 'limited') return { result: 'granted', log: `state=${state}` }
    // 'denied' and 'notDetermined' both land here, which keeps the way open for asking. Only
    // 'restricted' sends the user to the settings without a question.
    if (state !== 'restricted') return { result: 'denied', log: `state=${state}` }
    return { result: 'permanentlyDenied', log: `state=${state} platform=${platform}` }
  }
  return {
    wants: `requestType=${kinds}`,
    current: async () => read(await adapter.getPhotoLibraryState(kinds)),
    ask: async () => read(await adapter.requestPhotoLibrary(kinds)),
    lines: {
      started: '媒体库权限申请开始',
      grantedBefore: '媒体库权限已授权',
      blockedBefore: '媒体库权限需要设置引导',
      granted: '媒体库权限申请成功',
      blocked: '媒体库权限申请后需要设置引导',
      refused: '媒体库权限申请被拒绝',
      failed: '媒体库权限申请失败',
    },
  }
}
