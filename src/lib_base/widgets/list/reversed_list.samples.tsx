/*
 * A sample page that tries out the reversed list with made-up chat lines. Buttons append a line
 * from either side, and reaching the top puts twenty older ones in front. Each change replaces
 * `lines`, from which the view draws the list again, while the shared controller carries the count
 * of unseen rows to the tip and the tip's tap back to the list.
 */
import type { SampleGroup } from '../../comm/sample'
import { BaseLogic } from '../../controller/base_logic'
import { reactive } from '../../controller/reactive'
import { ReversedListController } from '../../controller/reversed_list_controller'
import { appNavigator } from '../../routers/navigator'
import { definePage } from '../../routers/page_entry'
import { XButton } from '../basic/x_button'
import { ReversedList } from './reversed_list'
import css from './reversed_list.samples.module.css'

interface Line {
  readonly number: number
  readonly isOwn?: boolean
}

/**
 * Cut to between 4 and 19 characters, so that row heights can differ: number 3 gives 21 & 15 = 5,
 * hence 9 characters.
 */
const words = '今晚八点开黑，一起来吗？带上好心情，不见不散！'

class SampleChatLogic extends BaseLogic {
  readonly list = new ReversedListController()
  @reactive accessor lines: readonly Line[] = Array.from({ length: 30 }, (_, number) => ({ number }))

  say(isOwn = false): void {
    // A new array is needed, since the list compares `rows` by identity. The old line objects are
    // kept, so their rows aren't drawn again. `lines` starts with 30 entries and only grows, so a
    // last one exists.
    this.lines = [...this.lines, { number: this.lines.at(-1)!.number + 1, isOwn }]
    if (isOwn) this.list.toEnd()
  }

  async loadOlder(): Promise<void> {
    // The list awaits this promise and asks for no more older rows until it settles.
    await new Promise((done) => this.after(600, () => done(undefined)))
    const first = this.lines[0]!.number
    // Numbers go on below zero, from -20 to -1 on the first load, so keys stay unique.
    this.lines = [...Array.from({ length: 20 }, (_, at) => ({ number: first - 20 + at })), ...this.lines]
  }
}

const chat = definePage({
  create: () => new SampleChatLogic(),
  view: ({ logic }) => (
    <main class={css.page}>
      <div class={css.room}>
        <ReversedList
          controller={logic.list}
          rows={logic.lines}
          keyOf={({ number }) => String(number)}
          render={({ number, isOwn }) => (
            <p class={css.line} data-own={isOwn}>
              {number} {words.slice(0, 4 + ((number * 7) & 15))}
            </p>
          )}
          header={<p class={css.header}>继续上滑可加载更早的消息</p>}
          onReachTop={() => logic.loadOlder()}
          class={css.list}
          dataKey="sample_chat"
        />
        {logic.list.newRowCount > 0 && (
          <button type="button" class={css.tip} data-key="sample_chat_tip" onClick={() => logic.list.toEnd()}>
            {logic.list.newRowCount} 条新消息
          </button>
        )}
      </div>
      <footer class={css.bar}>
        <XButton
          variant="dialogSecondary"
          text="对方说话"
          dataKey="sample_chat_peer"
          onPressed={() => logic.say()}
        />
        <XButton
          variant="dialogPrimary"
          text="自己说话"
          dataKey="sample_chat_own"
          onPressed={() => logic.say(true)}
        />
      </footer>
    </main>
  ),
})

export const samples: SampleGroup = {
  title: '聊天的列表',
  pages: [{ name: '/samples/chat', load: async () => chat }],
  samples: [{ name: '停在最新一条', open: () => appNavigator.push('/samples/chat') }],
}
