/** What a user is in a voice room. */
export type LiveRoomParticipantRole = 'audience' | 'speaker' | 'host' | 'admin' | 'reception'
