/*
 * Sample pages that run the message feed and the message sheet on made-up data. SampleRoomLogic
 * plays the room: it holds one room record and puts a new one in its place when a line is added or
 * the lines are cleared, and the feed reads the current record through `readRoom`. New lines come
 * from a fixed script, by button, or from the user's own text through `sendRoomMessage`. The two
 * pages differ only in the number of lines they begin with.
 */
import type { SampleGroup } from '../../lib_base/comm/sample'
import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { appNavigator } from '../../lib_base/routers/navigator'
import { definePage } from '../../lib_base/routers/page_entry'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { XButton } from '../../lib_base/widgets/basic/x_button'
import type { LiveRoomMessages } from '../../logic/live_room/live_room'
import { ChatBubbleSnapshot } from '../../model/decoration/chat_bubble_snapshot'
import {
  appendLiveRoomMessage,
  buildLiveRoomEntryPreviewRoom,
  clearLiveRoomPublicMessages,
} from '../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomMessageItem } from '../../model/live_room/room/live_room_records'
import type { LiveRoomViewData } from '../../model/live_room/room/live_room_view_data'
import { showLiveRoomMessageSheet } from './composer/live_room_message_sheet'
import { LiveRoomMessageFeed } from './feed/live_room_message_feed'
import css from './live_room.samples.module.css'

const media = `${location.origin}/media`

const preview = buildLiveRoomEntryPreviewRoom({
  roomId: '1',
  roomName: '周五夜谈',
  roomType: 'audio11Seat',
  coverUrl: '',
  heatText: '',
  tagText: '',
}).copyWith({
  announcement:
    '欢迎来到周五夜谈！今晚八点开始点歌，想上麦的朋友请先申请。\n请大家文明聊天，互相尊重，玩得开心。点歌请直接在公屏留言，管理员会一首一首地安排。',
  featuredMessage: {
    avatar: `${media}/faces/3.webp`,
    avatarFrameUrl: '',
    nickname: '月亮',
    badgeText: 'Lv.12',
    message: '谢谢大家的礼物[太阳]，下周同一时间见！',
  },
})

const bubble = ChatBubbleSnapshot.fromJson({
  chatBubbleMaterialUrl: `${media}/bubbles/berry.webp`,
  textColor: '#A8325F',
})

/**
 * The ground for each line: `hear` spreads this first and the given line over it, so an entry of
 * the script names only what differs.
 */
const nobody = {
  senderUserId: '',
  senderNickname: '',
  senderAvatar: '',
  senderAvatarFrameUrl: '',
  giftIconAsset: '',
  badgeText: '',
  senderGender: 'unknown',
  createdAtMillis: 0,
} as const
const north = { senderUserId: 'x', senderNickname: '小北', senderAvatar: `${media}/faces/1.webp` }
const moon = {
  senderUserId: 'y',
  senderNickname: '月亮不睡我也不睡今晚一起听歌到天亮',
  senderAvatar: `${media}/faces/3.webp`,
  senderAvatarFrameUrl: `${media}/frames/moon.webp`,
}

/**
 * Seven entries, played in this order and then from the start again. Between them they cover a
 * highlight, a long name with an avatar frame, a role and a level as badge, a gift, a decorated
 * bubble and an announcement.
 */
const said: readonly (Partial<LiveRoomMessageItem> & Pick<LiveRoomMessageItem, 'kind' | 'text'>)[] = [
  { kind: 'system', text: '欢迎 小北 进入房间', highlightText: '小北' },
  { kind: 'publicChat', text: '大家晚上好[微笑]', ...north },
  { kind: 'publicChat', text: '嗨', ...moon, badgeText: '房主' },
  {
    kind: 'gift',
    text: '小北 送给 月亮 奶茶 ×3',
    giftIconAsset: `${media}/gifts/tea.svg`,
    ...north,
  },
  {
    kind: 'publicChat',
    text: '今晚唱什么？我想听一首老歌，最好是大家都会唱的那种，一起来合唱吧！',
    ...north,
    badgeText: 'Lv.8',
  },
  { kind: 'publicChat', text: '好呀，下一首就是', ...moon, senderChatBubble: bubble },
  { kind: 'announcement', text: '今晚八点半开始抽奖' },
]

class SampleRoomLogic extends BaseLogic implements LiveRoomMessages {
  /**
   * Replaced as a whole and not changed in place, so that each new line is an assignment the
   * reactive accessor can notice.
   */
  @reactive accessor room: LiveRoomViewData = preview
  @reactive accessor composerDraft = ''
  #count = 0

  constructor(lines: number) {
    super({ viewState: 'idle' })
    // Has to come after `super`, as the fields that `hear` uses, the room and the count, get their
    // first values only when `super` returns.
    for (let at = 0; at < lines; at++) this.hear()
  }

  /**
   * The default is picked before the count goes up: the first call takes entry 0 and gives it id
   * 1, the eighth takes 7 % 7 = 0 again with id 8. A line passed in raises the count too, so ids
   * stay unique, and the script skips one entry.
   */
  hear(line = said[this.#count % said.length]!): void {
    const id = String(++this.#count)
    this.room = appendLiveRoomMessage(this.room, { ...nobody, ...line, id }, 50)
  }

  /**
   * Answers true once the line is in the feed and the draft is cleared. Text with `违规` in it is
   * refused with a toast: no line is added, and the draft stays so that it can be changed and sent
   * again.
   */
  async sendRoomMessage(text: string): Promise<boolean> {
    await new Promise((done) => this.after(600, () => done(undefined)))
    if (text.includes('违规')) {
      AppToast.show('内容包含违规信息，请修改后再发送')
      return false
    }
    this.hear({ kind: 'publicChat', text, ...north })
    this.composerDraft = ''
    return true
  }

  clearPublicMessages(): void {
    this.room = clearLiveRoomPublicMessages(this.room)
  }
}

const feedPage = (lines: number) =>
  definePage({
    // Each page builds its own logic, so the pages share neither lines nor count.
    create: () => new SampleRoomLogic(lines),
    view: ({ logic, route }) => (
      <main class={css.page}>
        <div class={css.feed}>
          <LiveRoomMessageFeed
            readRoom={() => logic.room}
            scale={1}
            isCurrentRoom
            showsAnnouncement
            onSenderTap={({ senderNickname }) => AppToast.show(senderNickname)}
          />
        </div>
        <footer class={css.bar}>
          <XButton
            variant="dialogSecondary"
            text="有人说话"
            dataKey="sample_hear"
            onPressed={() => logic.hear()}
          />
          <XButton
            variant="dialogPrimary"
            text="写消息"
            dataKey="sample_write"
            onPressed={() => void showLiveRoomMessageSheet(route, logic)}
          />
        </footer>
      </main>
    ),
  })

/**
 * With 14 lines the script runs through exactly twice; with 1 there is only the welcome chip.
 */
export const samples: SampleGroup = {
  title: '语音房',
  pages: [
    { name: '/samples/room', load: async () => feedPage(14) },
    { name: '/samples/new_room', load: async () => feedPage(1) },
  ],
  samples: [
    { name: '公屏', open: () => appNavigator.push('/samples/room') },
    { name: '刚开的房间', open: () => appNavigator.push('/samples/new_room') },
  ],
}
