/*
 * Maps every reason for a call's end to the text for the user and the outcome kept in the chat. A
 * reason and its "remote" twin differ in whose side the text speaks of but share the outcome, so
 * `cancel` and `remoteCancel` both give 'callerCancelled'. The type of the reasons is derived from
 * the table's keys, so a new reason is added in one place.
 */
import type { ImCallMessageOutcome } from '../im/im_call_message_content'

/**
 * Several reasons may share an outcome: failed publishing and failed subscribing read differently
 * but are both kept as 'resourceError'.
 */
interface Ending {
  /** What the user reads; '' when there is nothing to say. */
  readonly text: string
  /** What the chat keeps of the call. */
  readonly outcome: ImCallMessageOutcome
}

const ending = (text: string, outcome: ImCallMessageOutcome): Ending => ({ text, outcome })

/** Why a call ended. */
export const callEndings = {
  cancel: ending('已取消通话', 'callerCancelled'),
  reject: ending('对方已拒绝', 'calleeRejected'),
  hangup: ending('', 'connectedCompleted'),
  busyLine: ending('对方忙线中', 'calleeBusy'),
  noAnswer: ending('暂时无人接听', 'calleeMissed'),
  deviceUnsupported: ending('当前设备暂不支持通话', 'unsupported'),
  networkError: ending('网络异常，通话已结束', 'networkError'),
  resourceError: ending('音视频资源初始化失败', 'resourceError'),
  publishFailed: ending('音视频流发布失败', 'resourceError'),
  subscribeFailed: ending('音视频流订阅失败', 'resourceError'),
  remoteCancel: ending('对方已取消通话', 'callerCancelled'),
  remoteReject: ending('对方已拒绝', 'calleeRejected'),
  remoteHangup: ending('对方已挂断', 'connectedCompleted'),
  remoteBusyLine: ending('对方忙线中', 'calleeBusy'),
  remoteNoAnswer: ending('对方暂时无人接听', 'calleeMissed'),
  remoteDeviceUnsupported: ending('对方设备暂不支持通话', 'unsupported'),
  remoteNetworkError: ending('对方网络异常，通话已结束', 'networkError'),
  remoteResourceError: ending('对方音视频资源初始化失败', 'resourceError'),
  remotePublishFailed: ending('对方音视频流发布失败', 'resourceError'),
  remoteSubscribeFailed: ending('对方音视频流订阅失败', 'resourceError'),
  joinedOtherCall: ending('当前设备已在其他通话中', 'calleeBusy'),
  inOtherCall: ending('当前设备正在其他通话中', 'calleeBusy'),
  callingBlocked: ending('当前账号暂不可发起通话', 'unsupported'),
  remoteJoinedOtherCall: ending('对方已在其他通话中', 'calleeBusy'),
  remoteInOtherCall: ending('对方正在其他通话中', 'calleeBusy'),
  remoteCallingBlocked: ending('对方暂不可发起通话', 'unsupported'),
  acceptedOnOtherDevice: ending('通话已在你的其他设备接听', 'serviceDisconnected'),
  hungUpOnOtherDevice: ending('通话已在你的其他设备挂断', 'serviceDisconnected'),
  blockedByPeer: ending('你已被对方拉黑', 'unsupported'),
  serviceUnavailable: ending('通话服务暂时不可用', 'serviceDisconnected'),
  degradedToObserver: ending('当前已降级为观察状态', 'resourceError'),
  cameraInitFailed: ending('摄像头初始化失败，请检查权限', 'resourceError'),
  remoteAcceptedOnOtherDevice: ending('对方已在其他设备接听', 'serviceDisconnected'),
} as const satisfies Readonly<Record<string, Ending>>

/**
 * Works because the table uses `satisfies`: annotated as a `Record<string, Ending>` its keys would
 * widen to `string`, and a misspelt reason would compile. Renaming a key breaks its users, such as
 * `callSignalEndings`, at compile time.
 */
export type CallDisconnectReason = keyof typeof callEndings
