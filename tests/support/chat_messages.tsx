import { render } from 'preact'
import { ChatBubbleSnapshot } from '../../src/model/decoration/chat_bubble_snapshot'
import { SampleChatLogic } from '../../src/page/chat/chat.samples'
import { sampleText } from '../../src/page/chat/chat_messages.samples'
import { ChatDetailMessageList } from '../../src/page/chat/message_list'
import { ChatBubbleFrame } from '../../src/page/common/chat_bubble/chat_bubble_frame'

export const chat = new SampleChatLogic(
  Array.from({ length: 300 }, () => sampleText(false)),
  {},
)

export function show(): void {
  document.body.style.cssText = 'display: flex; height: 600px; margin: 0'
  render(<ChatDetailMessageList chat={chat.chat} />, document.body)
}

const list = () => document.querySelector<HTMLElement>('[data-key=chat_detail_message_list]')!

export const scrollTo = (distance: number) => {
  list().scrollTop = -distance
}

/** How many rows the browser lays out. */
export const drawnRows = () =>
  [...list().querySelectorAll('article > :last-child')].filter((row) =>
    row.checkVisibility({ contentVisibilityAuto: true }),
  ).length

export const state = () => ({
  isAtEnd: list().scrollTop > -1,
  mode: document.querySelector('[data-key*=_list_mode_]')?.getAttribute('data-key')?.split('_mode_')[1],
  tip: document.querySelector('[data-key=chat_detail_new_messages]')?.textContent,
})

/** How far so many messages, one after the other, move what stands in the middle of the screen. */
export async function moveBy(count: number): Promise<number> {
  const row = [...list().querySelectorAll('article')].find((each) => each.getBoundingClientRect().top > 200)!
  const before = row.getBoundingClientRect().top
  for (let message = 0; message < count; message++) {
    chat.say(false)
    await new Promise((drawn) => setTimeout(drawn, 30))
  }
  return Math.abs(row.getBoundingClientRect().top - before)
}

/** How high the next message is as it comes in, and once it has been in sight. */
export async function nextHeights(): Promise<readonly number[]> {
  const height = () => [...list().querySelectorAll('article')].at(-1)!.offsetHeight
  chat.say(false)
  await new Promise((drawn) => setTimeout(drawn))
  const first = height()
  await new Promise((seen) => setTimeout(seen, 100))
  return [first, height()]
}

/** A red picture with a clear edge of ten pixels. */
function material(): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 80, height: 60 })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#ff0000'
  context.fillRect(10, 10, 60, 40)
  return canvas.toDataURL()
}

/** Says the same in a worn bubble, many times, and once in one whose picture is gone. */
export function showBubbles(): void {
  const worn = () => ChatBubbleSnapshot.fromJson({ chatBubbleMaterialUrl: material(), textColor: '#00FF00' })
  const gone = ChatBubbleSnapshot.fromJson({ chatBubbleMaterialUrl: 'data:image/png;base64,AAAA' })
  render(
    <>
      {Array.from({ length: 30 }, (_, at) => (
        <ChatBubbleFrame key={at} messageId={String(at)} bubble={worn()}>
          你好
        </ChatBubbleFrame>
      ))}
      <ChatBubbleFrame messageId="gone" bubble={gone}>
        你好
      </ChatBubbleFrame>
    </>,
    document.body,
  )
}

export function bubbles() {
  const styles = [...document.querySelectorAll('[data-key*=_frame_image_]')].map((each) =>
    getComputedStyle(each),
  )
  const colourOf = (id: string) =>
    getComputedStyle(document.querySelector(`[data-key=chat_message_bubble_surface_${id}]`)!).color
  return {
    worn: styles.length,
    pictures: new Set(styles.map((style) => style.borderImageSource)).size,
    cut: styles[0]?.borderImageSlice,
    colours: [colourOf('0'), colourOf('gone')],
  }
}
