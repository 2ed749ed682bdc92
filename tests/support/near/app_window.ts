import { AppPublicConfig } from '../../../src/config/app_public_config'
import { ApiClient } from '../../../src/lib_base/net/api_client'
import { EventStream } from '../../../src/lib_base/util/event_stream'
import { ImSessionManager } from '../../../src/manager/im/im_session_manager'
import { UserManager } from '../../../src/manager/user/user_manager'
import { UserStore } from '../../../src/manager/user/user_store'
import { UserResp } from '../../../src/model/user/user_resp'
import type { AppLifeCycleState } from '../../../src/platform/host/app_life_cycle'
import { ImEngine } from '../../../src/platform/im/engine/im_engine'
import type { OpenImTransport } from '../../../src/platform/im/engine/im_transport'
import type { ImEngineOptions } from '../../../src/platform/im/im_sdk'
import { LocalTransport } from '../../../src/platform/im/local/local_transport'
import { RongcloudTransport } from '../../../src/platform/im/rongcloud/rongcloud_transport'
import { RongcloudImSdkGateway } from '../../../src/service/im/im_sdk_gateway'
import type { Services } from '../bad_line'
import { fakeRongcloud } from '../rongcloud/fake_rongcloud'
import { rongcloudPath } from '../rongcloud/rongcloud_service'
import type { AppPhone } from './app_phone'
import { nearOrigin } from './near_back_end'
import type { NearPage } from './near_page'

/** One window of the app on somebody's phone, without a screen: who is signed in there, and their messages. */
export class AppWindow {
  readonly page: NearPage
  readonly services: Services
  readonly api: ApiClient
  readonly users: UserManager
  readonly im: ImSessionManager
  readonly #lifeCycles = new EventStream<AppLifeCycleState>()
  readonly lifeCycle = {
    state: 'resumed' as AppLifeCycleState,
    onChange: (listener: (state: AppLifeCycleState) => void) => this.#lifeCycles.listen(listener),
  }

  constructor(readonly phone: AppPhone) {
    this.page = phone.openPage()
    this.services = this.page.reach(phone.line)
    const { clock } = this.page
    this.api = new ApiClient(this.services.http, clock)
    this.api.configureBaseUrl(nearOrigin)
    this.api.configureAuthTokenProvider(() => this.users.token)
    this.api.unauthorizedHandler = async ({ request }) => {
      if (request.token === this.users.token) phone.signOut()
      return 'consume'
    }
    const store = new UserStore({ preferences: phone.preferencesOf(this.page), secrets: phone.secrets })
    this.users = new UserManager({ store, api: this.api, clock })
    this.im = this.run(() => this.#newMessaging())
  }

  #newMessaging(): ImSessionManager {
    const { clock } = this.page
    const openTransport = this.#transports()
    return new ImSessionManager({
      users: this.users,
      clock,
      config: () => AppPublicConfig.fromJson({ rongCloudAppKey: 'app' }),
      gateway: new RongcloudImSdkGateway({
        clock,
        createSdk: (appKey, { userId }: ImEngineOptions = {}) =>
          ImEngine.create(appKey, userId, openTransport),
      }),
      network: { isOnline: true, onChange: (listener) => this.page.onNetworkChange(listener) },
      onKickedOffline: () => this.phone.putOut(),
    })
  }

  #transports(): OpenImTransport {
    const { clock } = this.page
    const { http, openSocket } = this.services
    if (this.phone.town.messaging === 'sandbox') {
      const options = { naviServer: nearOrigin, fileServer: nearOrigin, http, openSocket, clock }
      return (token, owner) => new LocalTransport(token, owner, options)
    }
    const texts = this.phone.preferencesOf(this.page)
    const kit = fakeRongcloud({
      storage: { getItem: (key) => texts.get(key) ?? null, setItem: texts.set },
      deviceId: this.phone.name,
      openSocket: () => openSocket(nearOrigin + rongcloudPath),
      clock,
    })
    const options = { appKey: 'app', loadKit: async () => kit, clock }
    return (token, owner, kinds) => new RongcloudTransport(token, owner, kinds, options)
  }

  run<T>(work: () => T): T {
    return this.page.run(work)
  }

  /** The page has loaded. */
  open(): void {
    this.run(() => this.im.open())
    if (this.phone.account) void this.begin()
  }

  /** Somebody is signed in. */
  async begin(): Promise<void> {
    const user = UserResp.fromJson({ ...this.phone.account })
    await this.run(() => this.users.saveUser(user))
  }

  async end(): Promise<void> {
    await this.run(() => this.users.clearLogin())
  }

  /** The user turns to another app, or comes back. */
  look(state: AppLifeCycleState): void {
    this.lifeCycle.state = state
    this.run(() => this.#lifeCycles.emit(state))
    if (state === 'resumed') this.page.tellNetwork()
  }

  /** The page is closed, loaded anew or killed. */
  vanish(): void {
    this.page.vanish()
  }
}
