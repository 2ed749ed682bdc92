/*
 * The test maps a room with made-up seats, adds a message feed and compares both boards as short
 * strings of rank, name and score. It also covers one's own rank on a filled and on an empty
 * board, and the preview avatars.
 */
import { expect, test } from 'vitest'
import type { LiveRoomMessageItem } from '../room/live_room_records'
import { LiveRoomViewStateMapper } from '../room/live_room_view_state_mapper'
import {
  buildLiveRoomLeaderboardRouteArgs,
  resolveLiveRoomLeaderboardPreviewAvatarSources,
} from './live_room_leaderboard'

const seat = (seatIndex: number, nickname: string, heatText: string, fields = {}) => ({
  seatIndex,
  nickname,
  heatText,
  status: 'occupied',
  avatar: `${nickname}.png`,
  ...fields,
})

const gift = (text: string, senderUserId = '', senderNickname = ''): LiveRoomMessageItem => ({
  id: text,
  kind: 'gift',
  text,
  createdAtMillis: 0,
  senderUserId,
  senderNickname,
  senderAvatar: '',
  senderAvatarFrameUrl: '',
  giftIconAsset: '',
  badgeText: '',
  senderGender: 'unknown',
})

test('a room’s boards are filled from its seats and its public screen', () => {
  // Each seat is a case of its own. "9.8k" equals "9800", so seat 0 goes before seat 3. "--" and
  // "12.5" count as 0, seat 6 is idle, and seat 4 is left out for its name although it is occupied
  // and has heat.
  const room = LiveRoomViewStateMapper.map(
    {
      hostSeat: seat(0, '阿远', '9.8k', { avatar: '' }),
      seats: [
        seat(1, '小北', '1.3w'),
        seat(2, '木糖', '12,000'),
        seat(3, '同分', '9800'),
        seat(4, '空位', '500'),
        seat(5, '冷场', '--'),
        seat(6, '走了', '700', { status: 'idle' }),
        seat(7, '半个', '12.5'),
      ],
    },
    'r',
    'audio11Seat',
  )
  const nobody = LiveRoomViewStateMapper.map({}, 'r', 'audio11Seat')
  // 小北 gives 3 and 2 under one id, which makes 5. 安可 is known only from the text. The line that
  // names no giver goes to "神秘用户" with a quantity of 1, and the chat line doesn't count despite
  // its ×9.
  const messageFeedOverride = [
    gift('小北 送给 阿远 玫瑰 ×3', 'bei', '小北'),
    gift('安可 送给 晚风 小星星 ×1'),
    gift('小北 送给 木糖 玫瑰 ×2', 'bei', '小北'),
    gift('送给大家的惊喜'),
    { ...gift('我也想要 ×9', 'x'), kind: 'publicChat' as const },
  ]
  const { categories = [], liveRoomId } = buildLiveRoomLeaderboardRouteArgs(
    room.copyWith({ messageFeedOverride }),
  )
  expect(liveRoomId).toBe('r')
  const boards = categories.map(({ daily }) =>
    daily.entries.map(({ rank, name, scoreText }) => `${rank} ${name} ${scoreText}`),
  )
  expect(boards).toEqual([
    ['1 小北 13000', '2 木糖 12000', '3 阿远 9800', '4 同分 9800'],
    ['1 小北 5', '2 安可 1', '3 神秘用户 1'],
  ])
  const places = [categories[1], buildLiveRoomLeaderboardRouteArgs(nobody).categories?.[0]]
  expect(
    places.map((board) => `${board?.daily.selfRank?.rankLabel} ${board?.daily.selfRank?.distanceText}`),
  ).toEqual(['未上榜 当前房间贡献榜实时更新中', '-- 暂无榜单数据'])
  // 阿远 is third in charm but has no avatar, so the next one moves up instead of leaving a gap.
  expect(resolveLiveRoomLeaderboardPreviewAvatarSources(room)).toEqual(['小北.png', '木糖.png', '同分.png'])
})
