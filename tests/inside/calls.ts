import { registry } from '../../src/lib_base/controller/registry'
import { AppServiceRegistry } from '../../src/manager/app_service_registry'
import { CallSessionManager } from '../../src/manager/call/call_session_manager'

/** Runs in the app's own page: its calls, and what they open and play. Load it before the first one. */
export { connections, lights, listen, untilHeard } from '../support/rtc_phone'

await AppServiceRegistry.ensureRegistered()
export const manager = registry.find(CallSessionManager)
