/*
 * Sends what the user writes to the room's public screen and decides whether it may go out at all.
 * A send is joined with an equal one under way, checked against the refusals, handed to the
 * session and then added to the feed. The times of messages that got through are kept per room,
 * and the next check measures the rate by them. A failure ends in a toast, unless the feed shows
 * that the message arrived after all.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { LostAnswer } from '../../../lib_base/net/api_result'
import { errorToastText } from '../../../lib_base/net/exception_handle'
import { countCharacters } from '../../../lib_base/util/characters'
import { SingleFlight } from '../../../lib_base/util/single_flight'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { type Clock, systemClock } from '../../../platform/clock/clock'
import type { LiveRoomMessages } from '../live_room'
import type { LiveRoomContext } from '../live_room_context'
import type { RoomFeed } from './room_feed'

/**
 * Compared with what countCharacters returns, not with the string's length; exactly 50 still
 * passes.
 */
const longest = 50
/** How many messages may go out in how much time; what was refused doesn't count. */
const most = 3
const perMs = 5_000

const closedText = '房间已关播，暂时无法发送'
/** The first whose words the back end uses counts. */
const refusals: readonly (readonly [text: string, words: readonly string[]])[] = [
  ['你已被禁言，暂时无法发送', ['禁言']],
  [closedText, ['已关播', '房间不存在', '已关闭']],
  ['内容包含违规信息，请修改后再发送', ['违规', '敏感', '低俗', '私下交易', '审核未通过']],
]

/** What the user writes on the public screen. */
export class RoomMessages implements LiveRoomMessages {
  @reactive accessor composerDraft = ''
  readonly #sends = new SingleFlight<boolean, string>()
  /**
   * Room id to the clock's elapsed milliseconds at which messages got through.
   */
  readonly #sentAt = new Map<string, readonly number[]>()

  constructor(
    private readonly room: LiveRoomContext,
    private readonly feed: Pick<RoomFeed, 'addOwnMessage' | 'clearPublicMessages' | 'ownMessages'>,
    private readonly clock: Pick<Clock, 'elapsed'> = systemClock,
  ) {}

  /** The same words again while they are on their way, as from a composer that was opened anew, are one message. */
  sendRoomMessage(text: string): Promise<boolean> {
    const { room } = this
    const content = text.trim()
    // An empty room id in the state falls through to the current room, hence || and not ??.
    const roomId = room.state.roomId || room.currentRoom.summary.roomId
    // The key uses the trimmed words, so "hi" and " hi " share one send, while the same words in
    // another room are a send of their own.
    return this.#sends.run(() => this.#send(content, roomId), `${roomId} ${content}`)
  }

  async #send(content: string, roomId: string): Promise<boolean> {
    const { room } = this
    const refusal = this.#refusalOf(content, roomId)
    if (refusal !== undefined) {
      AppToast.show(refusal)
      return false
    }
    // Noted before sending. Otherwise an earlier message with the same words could later pass for
    // this one.
    const saidBefore = this.feed.ownMessages(content)
    try {
      const answer = await room.session.commands.sendMessage(content)
      // The user has left while waiting: the feed, the rate and the draft all stay as they are.
      if (!room.isActive) return false
      this.feed.addOwnMessage(answer, content, roomId)
      this.#keepSent(content, roomId)
      return true
    } catch (error) {
      logger.warning(`语音厅发送消息失败: roomId=${roomId} error=${error}`)
      // With ids [1] before and [1, 2] now, the room itself has delivered the message, even though
      // the command failed.
      const isToldByRoom = this.feed.ownMessages(content).some((id) => !saidBefore.includes(id))
      // Both are needed: the answer got lost, and the message was seen. It then counts for the
      // rate like any other, but isn't added to the feed a second time.
      if (error instanceof LostAnswer && isToldByRoom) {
        this.#keepSent(content, roomId)
        return true
      }
      const message = errorToastText(error, '发送消息失败')
      if (room.isActive && message !== undefined) AppToast.show(wordsFor(message.trim()))
      return false
    }
  }

  #keepSent(content: string, roomId: string): void {
    // Building on the recent times drops the expired ones, so the list doesn't grow with the
    // visit.
    this.#sentAt.set(roomId, [...this.#recentIn(roomId), this.clock.elapsed()])
    // The composer may have been closed meanwhile, or have new words in it.
    if (this.composerDraft.trim() === content) this.composerDraft = ''
  }

  clearPublicMessages(): void {
    this.feed.clearPublicMessages()
    AppToast.show('公屏消息已清空')
  }

  #refusalOf(content: string, roomId: string): string | undefined {
    if (content === '') return '请输入消息内容'
    if (!this.room.canUseRoomInteractions(roomId)) return closedText
    if (countCharacters(content) > longest) return `消息最多${longest}字`
    // After sends at 0, 1000 and 2000 ms, a fourth at 4000 is refused. At 5000 the first is no
    // longer under the limit of 5000, two remain, and the message may go.
    return this.#recentIn(roomId).length >= most ? '发送太快了，请稍后再试' : undefined
  }

  #recentIn(roomId: string): readonly number[] {
    const now = this.clock.elapsed()
    return (this.#sentAt.get(roomId) ?? []).filter((at) => now - at < perMs)
  }
}

/**
 * Rows are tried from the top, so a text with both "禁言" and "违规" is told as a mute. A text that
 * fits no row is shown as it is, and an empty one gives the general failure.
 */
const wordsFor = (message: string): string =>
  refusals.find(([, words]) => words.some((word) => message.includes(word)))?.[0] ??
  (message || '发送失败，请稍后重试')
