export type CallMediaMode = 'audio' | 'video'

/** What the floating card of a minimised call shows. */
export interface CallMiniOverlayData {
  readonly displayName: string
  readonly mediaMode: CallMediaMode
  readonly avatarUrl: string
  readonly statusText: string
}
