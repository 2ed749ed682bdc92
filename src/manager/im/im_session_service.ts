import { logger } from '../../lib_base/log/x_log'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { systemClock } from '../../platform/clock/clock'
import { outsideServices } from '../../platform/outside_services'
import { AppServiceRegistry } from '../app_service_registry'
import { ImSessionManager } from './im_session_manager'

const askAgainMs = 5_000
const listeners = new SingleFlight<void>()

/** The home is open by now, and nobody would hear of a failure: code that didn't load is asked for again. */
async function untilAllListen(): Promise<void> {
  try {
    await Promise.all([AppServiceRegistry.ensureRegistered(), outsideServices.prepareImSdk()])
  } catch (error) {
    logger.warning(`IM 连接等待服务加载: error=${error}`)
    await new Promise<void>((again) => systemClock.after(askAgainMs, again))
    await untilAllListen()
  }
}

/**
 * What chats, calls and voice rooms stand on. The engine itself loads when someone is signed in, and connects when those
 * services are there that must not miss a message.
 */
export const imSessionManager = {
  type: ImSessionManager,
  create: () => new ImSessionManager({ listeners: () => listeners.run(untilAllListen) }),
}
