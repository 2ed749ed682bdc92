import { AppConfigManager } from '../config/app_config_manager'
import type { AppPublicConfig } from '../config/app_public_config'
import { type Key, registry } from '../lib_base/controller/registry'
import { logger } from '../lib_base/log/x_log'
import { WebViewPermissionRequestRegistry } from '../lib_base/service/web_view_permission_request'
import { MediaFloatingOverlayService } from './media/media_floating_overlay_service'
import { MediaSessionCoordinator } from './media/media_session_coordinator'
import { UserManager } from './user/user_manager'
import { handleWebViewPermissionRequest } from './web_page_permissions'

interface Service {
  readonly type: Key<unknown>
  readonly create: () => unknown
}

interface Registration {
  readonly name: string
  readonly service: Service | (() => Promise<Service>)
  /** The home needs it. The home opens before the other services are there; all other pages wait for them. */
  readonly isForHome?: boolean
  /** Only while the public configuration is like this; always when left out. */
  readonly wanted?: (config: AppPublicConfig | undefined) => boolean
}

const imServices = () => import('./im/im_services')
const authServices = () => import('../service/auth/auth_services')
const systemServices = () => import('./system/system_services')
const pickerServices = () => import('../service/media/picker/picker_services')
const callServices = () => import('./call/call_services')
const liveRoomServices = () => import('./live_room/live_room_services')

/**
 * The services that live as long as the app, in the order in which they start. Each is a line:
 *
 *   { name: 'UserManager', service: { type: UserManager, create: () => new UserManager() } }
 *
 * What the first screen doesn't need and weighs more than a few kB comes by `import()`; it is there before any page
 * opens but the home:
 *
 *   { name: 'ImProfileStore', service: async () => (await imServices()).imProfileStore }
 */
const services: readonly Registration[] = [
  { name: 'UserManager', service: { type: UserManager, create: () => new UserManager() } },
  { name: 'ImApiGateway', service: async () => (await imServices()).imApiGateway },
  { name: 'ImProfileStore', service: async () => (await imServices()).imProfileStore },
  {
    name: 'ImSessionManager',
    service: async () => (await import('./im/im_session_service')).imSessionManager,
    isForHome: true,
  },
  { name: 'UserLogUploadCoordinator', service: async () => (await systemServices()).userLogUpload },
  {
    name: 'InviteOrderImNotificationCoordinator',
    service: async () => (await imServices()).inviteOrderNotices,
  },
  { name: 'ThirdPartyLoginGateway', service: async () => (await authServices()).thirdPartyLogin },
  { name: 'YidunOneClickGateway', service: async () => (await authServices()).oneClickLogin },
  { name: 'AppPermissionService', service: async () => (await systemServices()).appPermissions },
  { name: 'AppScreenAwakeService', service: async () => (await systemServices()).appScreenAwake },
  { name: 'AppMediaPickerService', service: async () => (await pickerServices()).mediaPicker },
  {
    name: 'MediaSessionCoordinator',
    service: { type: MediaSessionCoordinator, create: () => new MediaSessionCoordinator() },
  },
  {
    name: 'MediaFloatingOverlayService',
    service: { type: MediaFloatingOverlayService, create: () => new MediaFloatingOverlayService() },
  },
  { name: 'CallSessionManager', service: async () => (await callServices()).callSession },
  { name: 'UnitTemplateManager', service: async () => (await systemServices()).unitTemplates },
  { name: 'GiftCatalogManager', service: async () => (await systemServices()).giftCatalog },
  { name: 'OwnGiftMessages', service: async () => (await systemServices()).ownGiftMessages },
  {
    name: 'LiveRoomApiGateway',
    service: async () => (await liveRoomServices()).liveRoomApi,
    wanted: (config) => config !== undefined,
  },
  {
    name: 'LiveRoomChatroomGateway',
    service: async () => (await liveRoomServices()).liveRoomChatroom,
    wanted: (config) => config?.hasRongCloudConfig === true,
  },
  {
    name: 'LiveRoomRtcGateway',
    service: async () => (await liveRoomServices()).liveRoomRtc,
    wanted: (config) => config?.hasAgoraConfig === true,
  },
]

export class AppServiceRegistry {
  static readonly #app = new AppServiceRegistry(services)
  readonly #registrations: readonly Registration[]
  readonly #loaded = new Map<Registration, Service>()

  constructor(registrations: readonly Registration[]) {
    this.#registrations = registrations
  }

  /**
   * Brings the services in line with the public configuration as it is now. The light ones are there at once, the
   * others when the result settles.
   */
  static ensureRegistered({ onlyForHome = false } = {}): Promise<void> {
    if (!WebViewPermissionRequestRegistry.handler) {
      WebViewPermissionRequestRegistry.handler = async (...request) => {
        // From the home, such a page may open before the service is there that asks the user.
        await AppServiceRegistry.ensureRegistered().catch(() => {})
        await handleWebViewPermissionRequest(...request)
      }
      logger.info('服务注册中心注册基础服务: WebViewPermissionRequestRegistry')
    }
    return AppServiceRegistry.#app.bringInLine(() => AppConfigManager.instance.cachedConfig, onlyForHome)
  }

  bringInLine(config: () => AppPublicConfig | undefined, onlyForHome = false): Promise<void> {
    for (const each of this.#registrations) {
      if (typeof each.service === 'object') this.#apply(each, each.service, config())
    }
    const wanted = this.#registrations.filter(({ isForHome }) => isForHome || !onlyForHome)
    return this.#applyLate(wanted, config)
  }

  async #applyLate(
    registrations: readonly Registration[],
    config: () => AppPublicConfig | undefined,
  ): Promise<void> {
    // Each may be a download: all are asked for at once, and still start in their order.
    await Promise.all(registrations.map((each) => this.#load(each, config())))
    for (const each of registrations) {
      const service = this.#loaded.get(each)
      if (service) this.#apply(each, service, config())
    }
  }

  async #load(each: Registration, config: AppPublicConfig | undefined): Promise<void> {
    const isWanted = each.wanted?.(config) ?? true
    if (typeof each.service === 'object' || !isWanted || this.#loaded.has(each)) return
    this.#loaded.set(each, await each.service())
  }

  #apply(
    { name, wanted }: Registration,
    { type, create }: Service,
    config: AppPublicConfig | undefined,
  ): void {
    const isWanted = wanted?.(config) ?? true
    if (isWanted === registry.isRegistered(type)) return
    const kind = wanted ? '语音厅服务' : '基础服务'
    if (isWanted) {
      registry.put(type, create())
      logger.info(`服务注册中心注册${kind}: ${name}`)
    } else {
      registry.delete(type)
      logger.info(`服务注册中心移除${kind}: ${name}`)
    }
  }
}
