import { AppServiceRegistry } from '../app_service_registry'
import { ImSessionManager } from './im_session_manager'

/**
 * What chats, calls and voice rooms stand on. The engine itself loads when someone is signed in, and connects when those
 * services are there that must not miss a message.
 */
export const imSessionManager = {
  type: ImSessionManager,
  create: () => new ImSessionManager({ listeners: () => AppServiceRegistry.ensureRegistered() }),
}
