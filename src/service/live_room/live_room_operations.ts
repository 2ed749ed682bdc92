/*
 * Maps each voice-room action to its HTTP method, a function that makes its path, and a fallback
 * text for the user. The gateway finds an entry by the action's name and takes it apart by
 * position, so the order of the three matters. It then calls the path function with the room's id.
 * The const assertion keeps every entry a typed tuple; without it the three positions would blur
 * into one mixed type.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'

/**
 * Wraps a path that depends on no room, so that the gateway can call every entry alike. The id it
 * passes is ignored.
 */
const at = (path: string) => () => path

/** How to ask the back end for something about voice rooms, and what the user reads when it gives no reason. */
export const liveRoomOperations = {
  fetchSnapshot: ['get', AppApiConfig.liveRoomSnapshotPath, '加载语音厅房态失败'],
  joinRoom: ['post', AppApiConfig.liveRoomJoinPath, '进入语音厅失败'],
  leaveRoom: ['post', AppApiConfig.liveRoomLeavePath, '退出语音厅失败'],
  heartbeat: ['post', AppApiConfig.liveRoomHeartbeatPath, '同步语音厅心跳失败'],
  fetchRtcToken: ['post', AppApiConfig.liveRoomRtcTokenPath, '刷新语音房音频鉴权失败'],
  applyMic: ['post', AppApiConfig.liveRoomMicApplyPath, '申请上麦失败'],
  cancelMicApply: ['post', AppApiConfig.liveRoomMicApplyCancelPath, '取消上麦申请失败'],
  approveMicApply: ['post', AppApiConfig.liveRoomMicApprovePath, '批准上麦失败'],
  rejectMicApply: ['post', AppApiConfig.liveRoomMicRejectPath, '拒绝上麦失败'],
  upSeat: ['post', AppApiConfig.liveRoomSeatUpPath, '上麦失败'],
  downSeat: ['post', AppApiConfig.liveRoomSeatDownPath, '抱下麦失败'],
  muteSeat: ['post', AppApiConfig.liveRoomSeatMutePath, '麦位静音失败'],
  unmuteSeat: ['post', AppApiConfig.liveRoomSeatUnmutePath, '取消麦位静音失败'],
  kickUser: ['post', AppApiConfig.liveRoomUserKickPath, '踢出房间失败'],
  blacklistUser: ['post', AppApiConfig.liveRoomUserBlacklistPath, '加入黑名单失败'],
  sendMessage: ['post', AppApiConfig.liveRoomMessagePath, '发送消息失败'],
  sendGift: ['post', AppApiConfig.liveRoomGiftSendPath, '送礼失败，请稍后重试'],
  fetchRankings: ['get', AppApiConfig.liveRoomRankingPath, '加载房内榜单失败'],
  fetchPartyRoomPage: ['get', at(ApiPaths.liveRooms.all), '派对列表加载失败'],
  fetchMyRoom: ['get', at(ApiPaths.liveRooms.mine), '加载我的语音房失败'],
  createMyRoom: ['post', at(ApiPaths.liveRooms.mine), '提交语音房审核失败'],
  updateMyRoom: ['patch', AppApiConfig.liveRoomSettingsPath, '保存语音房设置失败'],
  openRoom: ['post', AppApiConfig.liveRoomOpenPath, '开播语音厅失败'],
  closeMyRoom: ['post', AppApiConfig.liveRoomClosePath, '关播失败'],
  fetchThemes: ['get', at(ApiPaths.liveRooms.themes), '加载背景主题失败'],
} as const
