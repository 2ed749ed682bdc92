import { CallSessionManager } from './call_session_manager'

export const callSession = { type: CallSessionManager, create: () => new CallSessionManager() }
