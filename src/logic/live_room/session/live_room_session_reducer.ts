/*
 * Computes the next state of a live room session from the present one and something that has
 * happened: a snapshot, a reply, a failure or an audio event. It does no I/O and keeps nothing
 * between calls, so the caller has to store what it gets back. Snapshots run through
 * preserveTokens and mergeSnapshot and then bound, which also settles the user's mic application.
 * Command replies are merged into the current snapshot and join that path at preserveTokens,
 * skipping mergeSnapshot. Gift replies and audio events change the state directly and leave the
 * mic application as it was.
 */
import { sanitizeLiveRoomMessageFeedOverride } from '../../../model/live_room/room/live_room_entry_preview'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import type {
  LiveRoomCommandResp,
  LiveRoomGiftSendResp,
} from '../../../model/live_room/session/live_room_replies'
import {
  mergeCommandRespIntoSessionSnapshot,
  mergeGiftSendRespIntoSessionSnapshot,
} from '../../../model/live_room/session/live_room_reply_merge'
import type { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type {
  LiveRoomMicApplyState,
  LiveRoomSessionState,
  LiveRoomSessionStateChanges,
} from '../../../model/live_room/session/live_room_session_state'

type State = LiveRoomSessionState
type Snapshot = LiveRoomSessionSnapshot

/** Nothing is connected, and nobody is heard. */
const silent: LiveRoomSessionStateChanges = {
  chatroomPhase: 'idle',
  rtcPhase: 'idle',
  rtcRecoveryState: 'idle',
  rtcNetworkQuality: 'unknown',
  rtcPackageLostRate: 0,
  micApplyState: 'idle',
  activeSpeakerRtcUserId: '',
}

/** How a session's state follows from what happens to it. `now` is the time that the new state is stamped with. */
export const LiveRoomSessionReducer = {
  /** Who enters the room again that they are in goes on seeing it. */
  entering: (state: State, keepsSnapshot: boolean, now: number): State =>
    state.copyWith({
      ...silent,
      phase: 'entering',
      clearSnapshot: !keepsSnapshot,
      lastErrorMessage: '',
      lastSyncedAtMillis: now,
    }),

  /**
   * Takes on a newer view of the room. What it leaves out stays, as far as that can't have changed. `applicants` tells
   * whether an empty list of them means that nobody waits, or that the source doesn't know.
   */
  bindSnapshot(
    state: State,
    next: Snapshot,
    now: number,
    { applicants = 'perhaps' }: { readonly applicants?: 'known' | 'perhaps' } = {},
  ): State {
    // Tokens are filled in first, because mergeSnapshot builds its result from the snapshot it is
    // given and doesn't look at them.
    const merged = mergeSnapshot(state.snapshot, preserveTokens(state.snapshot, next))
    // mergeSnapshot puts the previous applicants in place of an empty list at the same revision. A
    // source that knows them overrides that with its own list, even an empty one.
    return bound(
      state,
      applicants === 'known' ? merged.copyWith({ pendingMicApplicants: next.pendingMicApplicants }) : merged,
      now,
    )
  },

  applyCommandResp(state: State, reply: LiveRoomCommandResp, now: number): State {
    const { snapshot } = state
    // Without a snapshot there is nothing to merge the reply into, so the state comes back
    // untouched, without a new time stamp.
    if (!snapshot) return state
    const next = mergeCommandRespIntoSessionSnapshot(snapshot, reply)
    // Going through bound lets a reply change the mic application too: a merged status of PENDING
    // makes it 'pendingApproval'.
    return bound(state, preserveTokens(snapshot, next), now)
  },

  applyGiftSendResp(state: State, reply: LiveRoomGiftSendResp, now: number): State {
    const { snapshot } = state
    if (!snapshot) return state
    // This doesn't go through bound, so a gift leaves micApplyState and the active speaker alone.
    // There, a 'failed' application without a status would turn to 'idle'.
    return state.copyWith({
      phase: 'active',
      snapshot: mergeGiftSendRespIntoSessionSnapshot(snapshot, reply),
      lastErrorMessage: '',
      lastSyncedAtMillis: now,
    })
  },

  // The snapshot and the chatroom and audio phases stay, so the room can still be shown behind the
  // message.
  failed: (state: State, message: string, now: number): State =>
    state.copyWith({
      phase: 'failed',
      rtcRecoveryState: 'idle',
      micApplyState: 'failed',
      lastErrorMessage: message,
      lastSyncedAtMillis: now,
    }),

  /** The message is empty after a clean leave. */
  left: (state: State, message: string, now: number): State =>
    state.copyWith({
      ...silent,
      phase: 'idle',
      clearSnapshot: true,
      lastErrorMessage: message,
      lastSyncedAtMillis: now,
    }),

  applyRtcEvent(state: State, event: LiveRoomRtcEvent, now: number): State {
    // The stamp is renewed for every event that gets here, even when changesOf returns nothing for
    // it.
    return state.copyWith({ ...changesOf(state, event), lastSyncedAtMillis: now })
  },
} as const

/**
 * Picks the fields that an audio event changes; those it leaves out keep their values.
 */
function changesOf(state: State, event: LiveRoomRtcEvent): LiveRoomSessionStateChanges {
  const { kind, displayMessage, packageLostRate: rate } = event
  if (kind === 'kicked') {
    // Only the audio part of the silent values is taken. The chatroom phase, the mic application
    // and the snapshot stay as they are.
    const { rtcNetworkQuality, rtcPackageLostRate, activeSpeakerRtcUserId } = silent
    return {
      phase: 'failed',
      rtcPhase: 'failed',
      rtcRecoveryState: 'idle',
      rtcNetworkQuality,
      rtcPackageLostRate,
      activeSpeakerRtcUserId,
      lastErrorMessage: displayMessage,
    }
  }
  if (kind === 'sdkError') {
    // While a recovery is planned or running, the phase is left to it. The poor quality and the
    // message are still set.
    const isRecovering = state.rtcRecoveryState === 'scheduled' || state.rtcRecoveryState === 'recovering'
    return {
      rtcPhase: isRecovering ? state.rtcPhase : 'failed',
      rtcNetworkQuality: 'poor',
      lastErrorMessage: displayMessage,
    }
  }
  // Other kinds change no field here.
  if (kind !== 'networkStats') return {}
  // The limits are inclusive and the worst is tested first: 0.3 is poor, 0.29 and 0.12 are weak,
  // 0.119 is good.
  const rtcNetworkQuality = rate >= 0.3 ? 'poor' : rate >= 0.12 ? 'weak' : 'good'
  return { rtcNetworkQuality, rtcPackageLostRate: rate }
}

/**
 * The shared last step for snapshots and command replies: the session is active again and an
 * earlier error message is cleared.
 */
function bound(state: State, snapshot: Snapshot, now: number): State {
  // With no snapshot before, this is false as well, so the active speaker is cleared on a first
  // snapshot just as in another room.
  const isSameRoom = state.snapshot?.roomId === snapshot.roomId
  // The mic application is resolved against the old state, since it has to compare the old
  // snapshot's selfRevision with the new one.
  return state.copyWith({
    phase: 'active',
    snapshot,
    micApplyState: resolveMicApplyState(state, snapshot),
    activeSpeakerRtcUserId: isSameRoom ? state.activeSpeakerRtcUserId : '',
    lastErrorMessage: '',
    lastSyncedAtMillis: now,
  })
}

/** Only some sources carry what opens the room's sound. */
function preserveTokens(previous: Snapshot | undefined, next: Snapshot): Snapshot {
  if (!previous) return next
  // A text of nothing but spaces counts as missing; one that is taken over is trimmed.
  const text = (name: 'agoraAppId' | 'agoraChannelId' | 'agoraRtcToken') =>
    next[name].trim() || previous[name]
  // Zero and negative numbers count as missing.
  const number = (name: 'agoraUid' | 'agoraTokenExpiresAtMillis') =>
    next[name] > 0 ? next[name] : previous[name]
  // Each field falls back by itself, so a new token that comes without a uid is paired with the
  // uid known before.
  return next.copyWith({
    agoraAppId: text('agoraAppId'),
    agoraChannelId: text('agoraChannelId'),
    agoraRtcToken: text('agoraRtcToken'),
    agoraUid: number('agoraUid'),
    agoraTokenExpiresAtMillis: number('agoraTokenExpiresAtMillis'),
  })
}

function mergeSnapshot(previous: Snapshot | undefined, next: Snapshot): Snapshot {
  // True for a first snapshot too, since the previous room id is then undefined. Nothing is
  // carried over from another room.
  if (previous?.roomId !== next.roomId) return next
  // Any difference counts as another moment. Which of the two is newer isn't checked here, so an
  // outdated snapshot must be dropped before it gets this far.
  if (previous.sessionRevision !== next.sessionRevision)
    return next.copyWith({ room: keepMessages(previous.room, next.room) })
  // At the same revision an empty applicant list is taken as a gap, not as news.
  return next.copyWith({
    room: mergeRoomPresentation(previous.room, next.room),
    pendingMicApplicants:
      next.pendingMicApplicants.length > 0 ? next.pendingMicApplicants : previous.pendingMicApplicants,
  })
}

/** The back end sends no lines again that the phone has shown. */
function keepMessages(previous: LiveRoomViewData, next: LiveRoomViewData): LiveRoomViewData {
  // Both views must be of the eleven-seat kind for the feed to be carried over.
  const areSeated = previous instanceof Audio11SeatRoomViewData && next instanceof Audio11SeatRoomViewData
  // An empty array is truthy, so a view that brings an empty override of its own keeps it.
  if (!areSeated || next.messageFeedOverride) return next
  return next.copyWith({
    messageFeedOverride: sanitizeLiveRoomMessageFeedOverride(previous.messageFeedOverride),
  })
}

/** Another view of the same moment: each source leaves out something else. */
function mergeRoomPresentation(previous: LiveRoomViewData, next: LiveRoomViewData): LiveRoomViewData {
  if (!(previous instanceof Audio11SeatRoomViewData && next instanceof Audio11SeatRoomViewData)) return next
  const { summary, header, promoCard, announcement } = next
  // Blank text, spaces included, gives way to the earlier value.
  const given = (text: string, otherwise: string) => (text.trim() === '' ? otherwise : text)
  // The spreads keep the new view's other fields; only those named after them can fall back. The
  // announcement is the exception among the texts: when announcementProvided is set, an empty one
  // stands and clears the old.
  return next.copyWith({
    summary: { ...summary, coverUrl: given(summary.coverUrl, previous.summary.coverUrl) },
    header: {
      ...header,
      ownerAvatar: given(header.ownerAvatar, previous.header.ownerAvatar),
      ownerAvatarFrameUrl: given(header.ownerAvatarFrameUrl, previous.header.ownerAvatarFrameUrl),
      ownerAvatarFrame: header.ownerAvatarFrame ?? previous.header.ownerAvatarFrame,
      visitorAvatars:
        header.visitorAvatars.length > 0 ? header.visitorAvatars : previous.header.visitorAvatars,
    },
    backgroundUrl: given(next.backgroundUrl, previous.backgroundUrl),
    announcement: next.announcementProvided ? announcement : given(announcement, previous.announcement),
    promoCard: { ...promoCard, imageUrl: given(promoCard.imageUrl, previous.promoCard.imageUrl) },
    messageFeedOverride: sanitizeLiveRoomMessageFeedOverride(
      next.messageFeedOverride ?? previous.messageFeedOverride,
    ),
  })
}

/**
 * Keys are in upper case because the status is converted before the lookup. Several words may lead
 * to one state.
 */
const statesOfStatus: Readonly<Record<string, LiveRoomMicApplyState>> = {
  PENDING: 'pendingApproval',
  REJECTED: 'rejected',
  APPROVED: 'approved',
  EXPIRED: 'expired',
  TIMEOUT: 'expired',
  APPLY_TIMEOUT: 'expired',
  CANCELED: 'canceled',
  CANCELLED: 'canceled',
  REVOKED: 'canceled',
}

/**
 * Goes from the strongest evidence to the weakest: a seat, then a status in the table, then the
 * state held so far.
 */
function resolveMicApplyState({ micApplyState, snapshot }: State, next: Snapshot): LiveRoomMicApplyState {
  // Compared with undefined because seat index 0 would be falsy.
  if (next.selfSeatIndex !== undefined) return 'approved'
  // ' Cancelled ' becomes 'CANCELLED' and so 'canceled'.
  const status = next.selfMicApplyStatus.trim().toUpperCase()
  // A word outside the table gives undefined here. As it isn't blank, it also fails the test below
  // and ends as 'idle'.
  const known = statesOfStatus[status]
  if (known) return known
  // An application that only the phone knows of lasts until the back end tells of a later moment.
  const isNewsless = status === '' && next.selfRevision === snapshot?.selfRevision
  // Only a pending application can outlast a blank status. Earlier results such as 'rejected' or
  // 'failed' turn to 'idle' with the next snapshot that says nothing of them.
  return isNewsless && micApplyState === 'pendingApproval' ? 'pendingApproval' : 'idle'
}
