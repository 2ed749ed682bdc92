import { pageOrigin } from '../../host/page_origin'
import { ImEngine } from '../engine/im_engine'
import type { CreateImSdk } from '../im_sdk'
import { LocalTransport } from './local_transport'

/** The engine over the sandbox's service, at the app's own address unless it is told another one. */
export const createLocalImSdk: CreateImSdk = (appKey, options = {}) => {
  const { userId, naviServer = pageOrigin(), fileServer = pageOrigin() } = options
  return ImEngine.create(
    appKey,
    userId,
    (token, owner) => new LocalTransport(token, owner, { naviServer, fileServer }),
  )
}
