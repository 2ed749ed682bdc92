import type { AppPublicConfig } from '../../config/app_public_config'
import type { ImEngineOptions } from '../../platform/im/im_sdk'
import type { RongcloudImSdkGateway } from '../../service/im/im_sdk_gateway'
import type { UserManager } from '../user/user_manager'

/** The IM engine, which belongs to one user. To anyone else it is as if there were none. */
export class ImUserEngine {
  /** The key that the engine was made with; '' when there is none. */
  createdAppKey = ''
  #userId = ''

  constructor(
    /** For those who create and destroy the engine; everyone else takes `gateway`. */
    readonly bareGateway: RongcloudImSdkGateway,
    private readonly users: UserManager,
    private readonly config: () => AppPublicConfig | undefined,
  ) {}

  get appKey(): string {
    return this.config()?.rongCloudAppKey.trim() ?? ''
  }

  get isReady(): boolean {
    return this.bareGateway.hasEngine && this.#userId !== '' && this.#userId === this.users.userId.trim()
  }

  /** Fails unless there is an engine of the signed-in user. */
  get gateway(): RongcloudImSdkGateway {
    if (!this.isReady) throw new Error('融云 IM 尚未初始化')
    return this.bareGateway
  }

  /** Makes the signed-in user's engine, unless there is one with the present key. */
  async create(): Promise<void> {
    const { appKey } = this
    const userId = this.users.userId.trim()
    await this.bareGateway.create(appKey, this.#options(userId))
    this.createdAppKey = appKey
    this.#userId = userId
  }

  /** A user who signs out wants no more push notifications here. */
  async destroy(options?: { readonly receivePush: boolean }): Promise<void> {
    this.createdAppKey = ''
    this.#userId = ''
    await this.bareGateway.disconnect(options)
  }

  #options(userId: string): ImEngineOptions {
    const naviServer = this.config()?.rongCloudNaviServer.trim() || undefined
    const fileServer = this.config()?.rongCloudFileServer.trim() || undefined
    return { userId, naviServer, fileServer }
  }
}
