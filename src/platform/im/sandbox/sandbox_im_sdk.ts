import { pageOrigin } from '../../host/page_origin'
import { ImEngine } from '../engine/im_engine'
import type { CreateImSdk } from '../im_sdk'
import { SandboxTransport } from './sandbox_transport'

/** The engine over the sandbox's service, at the app's own address unless it is told another one. */
export const createSandboxImSdk: CreateImSdk = (appKey, options = {}) => {
  const { userId, naviServer = pageOrigin(), fileServer = pageOrigin() } = options
  return ImEngine.create(
    appKey,
    userId,
    (token, owner) => new SandboxTransport(token, owner, { naviServer, fileServer }),
  )
}
