import { AppPublicConfig } from '../../config/app_public_config'
import { ApiClient } from '../../lib_base/net/api_client'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../lib_base/testing/fake_http'
import { UserResp } from '../../model/user/user_resp'
import { FakeImSdk } from '../../platform/im/fake_im_sdk'
import { memoryPreferences } from '../../platform/preferences/preferences'
import { memorySecureStore } from '../../platform/secure_store/secure_store'
import { RongcloudImSdkGateway } from '../../service/im/im_sdk_gateway'
import { UserManager } from '../user/user_manager'
import { UserStore } from '../user/user_store'
import { ImSessionManager } from './im_session_manager'

/** For tests: the IM session of a user who is signed in as "me", over an engine in memory. Connect it as the app does. */
export async function fakeImSession(clock = new FakeClock()) {
  const http = new FakeHttp()
  const engine = new FakeImSdk('me')
  const store = new UserStore({ preferences: memoryPreferences(), secrets: memorySecureStore() })
  const users = new UserManager({ store, api: new ApiClient(http), clock })
  const session = new ImSessionManager({
    users,
    config: () => AppPublicConfig.fromJson({ rongCloudAppKey: 'key' }),
    gateway: new RongcloudImSdkGateway({ clock, createSdk: engine.create }),
    network: { isOnline: true, onChange: () => () => {} },
    clock,
    onKickedOffline() {},
  })
  await users.saveUser(UserResp.fromJson({ userId: 'me', token: 't', imToken: 'im', nickname: '我自己' }))
  session.open()
  return { clock, engine, http, session, users }
}
