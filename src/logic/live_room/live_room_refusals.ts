/*
 * Turns messages of the back end into texts for the user by looking for known phrases in them.
 * Applicant refusals go through an ordered table, room settings through one list of forbidden
 * words, and what matches nothing is shown as it came.
 */
import { isHandledByHook, resolveErrorMessage } from '../../lib_base/net/exception_handle'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'

const has = (text: string, words: readonly string[]) => words.some((word) => text.includes(word))

const seatConflicts = ['麦位已被占用', '麦位已满', '麦位已锁定', '麦上有人', '麦位不是空闲', '麦位不空闲']
/**
 * Must be in lower case, as they are compared with the lowered message.
 */
const englishSeatConflicts = [
  'seat occupied',
  'seat is occupied',
  'seat not idle',
  'seat locked',
  'seat full',
  'seat conflict',
  'mic_seat_occupied',
  'seat_occupied',
]

/** Somebody else has got the seat, so the user may try another one. */
export const isLiveRoomSeatConflictMessage = (message: string): boolean =>
  has(message, seatConflicts) || has(message.toLowerCase(), englishSeatConflicts)

type Row = readonly [text: string, matches: (message: string) => boolean]
/**
 * Matches case as written: "not authorized" is found, "Not Authorized" isn't.
 */
const row = (text: string, ...words: readonly string[]): Row => [text, (message) => has(message, words)]

/** The first row that matches counts. */
const applicantRefusals: readonly Row[] = [
  row('房间已关播，暂时无法操作', '房间已关播', '房间不存在', '已结束'),
  row('暂无操作权限', '无权限', '权限不足', '禁止操作', 'not authorized'),
  row('该用户已离开房间', '已离开房间', '不在房间内', '用户不存在'),
  row('该上麦申请已失效', '申请已失效', '申请失效', '申请已取消', '申请超时'),
  row('该用户已被处理', '已被处理', '重复处理', '已上麦', 'already processed'),
  ['该麦位已被占用，请换一个空麦位', isLiveRoomSeatConflictMessage],
  row('网络异常，请稍后重试', '网络', '超时', '连接失败', '请求失败', 'socket'),
]

/** Why somebody who waits for a seat can't be let up or sent away. */
export function resolveLiveRoomMicApplicantActionErrorMessage(message: string, fallback: string): string {
  // A message no row knows is shown trimmed; a blank one gives way to `fallback`.
  const text = message.trim()
  return applicantRefusals.find(([, matches]) => matches(text))?.[0] ?? (text || fallback)
}

const forbidden = ['违规', '敏感', '低俗', '私下交易', '审核未通过']

/** Why a room's profile isn't saved. */
export function resolveLiveRoomManageErrorMessage(error: unknown, fallback: string): string {
  const message = resolveErrorMessage(error, fallback)
  // One forbidden word anywhere replaces the whole message.
  return has(message, forbidden) ? '内容包含违规信息，请修改后再提交' : message
}

export function toastLiveRoomManageError(error: unknown, fallback: string): void {
  // What the hook has dealt with gets no toast here.
  if (!isHandledByHook(error)) AppToast.show(resolveLiveRoomManageErrorMessage(error, fallback))
}
