import { clockText } from '../../lib_base/util/date_time'
import { record } from '../../lib_base/util/record'
import { type JsonMap, pick, readInt, readMember, readText } from '../../lib_base/util/record_reader'

export type ImCallMediaMode = 'audio' | 'video'

/** In the order of their positions on the wire. */
export const ImCallMessageOutcome = {
  connectedCompleted: 'CONNECTED_COMPLETED',
  callerCancelled: 'CALLER_CANCELLED',
  calleeRejected: 'CALLEE_REJECTED',
  calleeMissed: 'CALLEE_MISSED',
  calleeBusy: 'CALLEE_BUSY',
  networkError: 'NETWORK_ERROR',
  resourceError: 'RESOURCE_ERROR',
  unsupported: 'UNSUPPORTED',
  serviceDisconnected: 'SERVICE_DISCONNECTED',
} as const
export type ImCallMessageOutcome = keyof typeof ImCallMessageOutcome

const outcomes = Object.keys(ImCallMessageOutcome) as readonly ImCallMessageOutcome[]

const readMediaMode = (value: unknown): ImCallMediaMode =>
  value === 1 || ['video', 'audio_video'].includes(readText(value).toLowerCase()) ? 'video' : 'audio'

const readOutcome = (value: unknown): ImCallMessageOutcome =>
  (typeof value === 'number' ? outcomes[value] : undefined) ??
  readMember(value, ImCallMessageOutcome, 'unsupported', { byName: true })

const outcomeTexts: Readonly<Record<Exclude<ImCallMessageOutcome, 'connectedCompleted'>, string>> = {
  callerCancelled: '已取消',
  calleeRejected: '已拒绝',
  calleeMissed: '未接听',
  calleeBusy: '忙线中',
  networkError: '异常结束',
  resourceError: '资源异常',
  unsupported: '设备不支持',
  serviceDisconnected: '服务断开',
}

/** What the call's card in the chat says, for who called and for who was called. */
const subtitles: Readonly<Record<keyof typeof outcomeTexts, readonly [own: string, peer: string]>> = {
  callerCancelled: ['已取消', '对方已取消'],
  calleeRejected: ['对方已拒绝', '已拒绝'],
  calleeMissed: ['对方未接听', '未接听'],
  calleeBusy: ['对方忙线中', '忙线中'],
  networkError: ['网络异常，通话已结束', '网络异常，通话已结束'],
  resourceError: ['音视频异常，通话已结束', '音视频异常，通话已结束'],
  unsupported: ['设备暂不支持通话', '设备暂不支持通话'],
  serviceDisconnected: ['通话服务已断开', '通话服务已断开'],
}

export const formatCallDuration = clockText

interface ImCallMessageFields {
  readonly version: number
  readonly callId: string
  readonly mediaMode: ImCallMediaMode
  readonly outcome: ImCallMessageOutcome
  readonly initiatorUserId: string
  readonly peerUserId: string
  readonly durationSeconds: number
  readonly sentAtMillis: number
}

/** What a call leaves behind in its chat. */
export class ImCallMessageContent extends record<ImCallMessageFields>() {
  static fromJson(json: JsonMap): ImCallMessageContent {
    return new ImCallMessageContent({
      version: readInt(json.version, 1),
      callId: readText(json.callId),
      mediaMode: readMediaMode(json.mediaMode),
      outcome: readOutcome(json.outcome),
      initiatorUserId: readText(json.initiatorUserId),
      peerUserId: readText(json.peerUserId),
      durationSeconds: Math.max(0, readInt(json.durationSeconds)),
      sentAtMillis: readInt(pick(json, 'sentAtMillis', 'sentTime')),
    })
  }

  get title(): string {
    return this.mediaMode === 'video' ? '视频通话' : '语音通话'
  }

  get previewOutcomeText(): string {
    return this.outcome === 'connectedCompleted'
      ? formatCallDuration(this.durationSeconds)
      : outcomeTexts[this.outcome]
  }

  get previewText(): string {
    return `${this.title} ${this.previewOutcomeText}`
  }

  /** What came of it, as its card in the chat says. */
  bubbleSubtitle(isOutgoing: boolean): string {
    if (this.outcome === 'connectedCompleted') return `通话时长 ${formatCallDuration(this.durationSeconds)}`
    return subtitles[this.outcome][isOutgoing ? 0 : 1]
  }

  toJson(): JsonMap {
    return {
      version: this.version,
      callId: this.callId,
      mediaMode: this.mediaMode,
      outcome: this.outcome,
      initiatorUserId: this.initiatorUserId,
      peerUserId: this.peerUserId,
      durationSeconds: this.durationSeconds,
      sentAtMillis: this.sentAtMillis,
    }
  }
}
