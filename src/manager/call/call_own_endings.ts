import type { CallDisconnectReason } from '../../model/call/call_disconnect_reason'
import type { CallSessionPhase } from '../../model/call/call_session_info'
import type { CallSignalType } from '../../model/call/call_signal_content'

interface OwnEnding {
  readonly reason: CallDisconnectReason
  readonly lastSignal: CallSignalType
  /** The last signal after a failure. Undefined once both are in the channel: leaving it tells the other one. */
  readonly afterFailure: CallSignalType | undefined
}

const hangUp: OwnEnding = { reason: 'hangup', lastSignal: 'end', afterFailure: 'reject' }

/** How the user ends a call in each phase, and what tells the other one. */
export const ownEndings: Readonly<Record<CallSessionPhase, OwnEnding>> = {
  outgoing: { reason: 'cancel', lastSignal: 'cancel', afterFailure: 'cancel' },
  incoming: { reason: 'reject', lastSignal: 'reject', afterFailure: 'reject' },
  connecting: hangUp,
  connected: { ...hangUp, afterFailure: undefined },
  disconnecting: hangUp,
}

export const isOwnReason = (reason: CallDisconnectReason): boolean =>
  Object.values(ownEndings).some((own) => own.reason === reason)
