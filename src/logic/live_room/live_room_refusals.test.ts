/*
 * Pins down how refusals of the back end are worded for the user, above all where several rows
 * could match.
 */
import { expect, test } from 'vitest'
import {
  isLiveRoomSeatConflictMessage,
  resolveLiveRoomManageErrorMessage,
  resolveLiveRoomMicApplicantActionErrorMessage,
} from './live_room_refusals'

// "申请超时" also contains "超时", but the row for lapsed applications comes before the network's. "Not
// Authorized" passes unchanged, since only seat conflicts ignore case.
test.each([
  ['申请超时', '该上麦申请已失效'],
  ['请求超时', '网络异常，请稍后重试'],
  ['本房间麦位已满', '该麦位已被占用，请换一个空麦位'],
  ['Seat Occupied', '该麦位已被占用，请换一个空麦位'],
  ['not authorized', '暂无操作权限'],
  ['Not Authorized', 'Not Authorized'],
  [' 今天不行 ', '今天不行'],
  [' ', '失败'],
])('"%s" reads as "%s" for who reviews an applicant', (message, text) => {
  expect(resolveLiveRoomMicApplicantActionErrorMessage(message, '失败')).toBe(text)
})

test('only a taken seat is a seat conflict; forbidden words are told as such', () => {
  expect(['SEAT CONFLICT', '麦上有人', '', '权限不足'].map(isLiveRoomSeatConflictMessage)).toEqual([
    true,
    true,
    false,
    false,
  ])
  const texts = ['名称含敏感词', '服务开小差了'].map((text) =>
    resolveLiveRoomManageErrorMessage(new Error(text), '保存失败'),
  )
  expect(texts).toEqual(['内容包含违规信息，请修改后再提交', '服务开小差了'])
})
