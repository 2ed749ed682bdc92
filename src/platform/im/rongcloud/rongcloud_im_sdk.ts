import { ImEngine } from '../engine/im_engine'
import type { CreateImSdk } from '../im_sdk'
import { RongcloudTransport } from './rongcloud_transport'

const loadKit = () => import('@rongcloud/imlib-next')

/** The engine over RongCloud's service. The vendor's code loads with the first connection: history needs none of it. */
export const createRongcloudImSdk: CreateImSdk = (appKey, options = {}) =>
  ImEngine.create(
    appKey,
    options.userId,
    (token, owner, kinds) => new RongcloudTransport(token, owner, kinds, { ...options, appKey, loadKit }),
  )
