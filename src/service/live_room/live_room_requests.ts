/** What the commands of a room tell the back end. Blank texts are left out. */
export interface LiveRoomMicApplyReq {
  /**
   * The seat is optional here and in the review, but required in `LiveRoomSeatActionReq`, so an
   * application can be sent without naming one.
   */
  readonly expectedSeatIndex?: number
  readonly remark?: string
  readonly clientTraceId?: string
}

export interface LiveRoomMicActionTraceReq {
  readonly clientTraceId?: string
}

export interface LiveRoomMicReviewReq {
  readonly applicantUserId: string
  readonly applyId?: string
  readonly seatIndex?: number
  readonly remark?: string
  readonly clientTraceId?: string
}

export interface LiveRoomSeatActionReq {
  readonly seatIndex: number
  readonly userId?: string
  readonly reason?: string
  readonly clientTraceId?: string
}

export interface LiveRoomUserActionReq {
  readonly targetUserId: string
  readonly reason?: string
  readonly clientTraceId?: string
}

export interface LiveRoomHeartbeatReq {
  readonly sessionId: string
  readonly sessionRevision: string
}

export interface LiveRoomGiftSendReq {
  readonly clientRequestId: string
  readonly giftId: string
  /**
   * One number for the whole request: the type has no way to give each of `receiverUserIds` a
   * quantity of its own.
   */
  readonly quantity: number
  readonly receiverUserIds: readonly string[]
}

export interface CreateMyLiveRoomReq {
  readonly coverUrl: string
  readonly name: string
  readonly themeId: string
}

/**
 * Everything that creation needs is required again, so a caller that changes just the announcement
 * must still supply the cover, name and theme.
 */
export interface UpdateMyLiveRoomReq extends CreateMyLiveRoomReq {
  readonly announcement: string
}
