/*
 * Shows the user's avatar beside a sample message in the selected bubble. The preview works out
 * the bubble for the product. If that can be rendered, the shell draws it around the text;
 * otherwise the text goes with a still picture, or with a plain shape when there is no picture
 * either.
 */
import { firstText } from '../../../lib_base/util/record_reader'
import { resolveChatBubbleTextColor } from '../../../model/decoration/chat_bubble_snapshot'
import { type ChatBubblePart, ChatBubbleShell } from '../../common/chat_bubble/chat_bubble_shell'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import type { StageProps } from './decoration_mall_preview_section'
import css from './stages.module.css'

/**
 * Both ways of drawing the message build their keys from this one, so the message and its text are
 * found under the same `data-key` whichever is shown.
 */
const key = 'decoration_stage_chat_bubble_incoming'
/**
 * Mind the names: the part 'surface' gets the bare key, while 'plain' gets the one ending in
 * `_surface`. Whatever isn't named here is taken for a corner.
 */
const keyOf = (part: ChatBubblePart): string => {
  if (part === 'surface') return key
  if (part === 'material') return `${key}_asset`
  return part === 'plain' ? `${key}_surface` : `${key}_corner_${part}`
}

/** A message as it will come in somebody's chat. */
export function DecorationMallChatBubbleStage({ preview, product }: StageProps) {
  // The shell is keyed by the bubble's material picture, so another material mounts a new shell
  // instead of changing the old one.
  const bubble = preview.bubbleOf(product)
  const name = (product?.name ?? preview.title).trim()
  // A product named 星空 gives 今晚聊天用星空. A blank name, or the title 消息框预览, would read oddly in a
  // message and becomes 当前消息框.
  const text = `今晚聊天用${name === '' || name === '消息框预览' ? '当前消息框' : name}`
  return (
    <div class={css.chat} data-key="decoration_stage_chat_bubble">
      <HomeNetworkImage
        url={preview.avatarUrl}
        width={32}
        height={32}
        circular
        placeholderStyle="neutral"
        placeholderForBlank
        dataKey="decoration_stage_chat_bubble_avatar"
      />
      {bubble.canRender ? (
        <ChatBubbleShell key={bubble.materialImageUrl} bubble={bubble} class={css.bubble!} keyOf={keyOf}>
          <p class={css.message} data-key={`${key}_text`}>
            {text}
          </p>
        </ChatBubbleShell>
      ) : (
        <Showcase
          url={firstText(preview.scenePayload.stagePreviewAssetUrl, preview.previewImageUrl)}
          text={text}
          color={resolveChatBubbleTextColor(bubble, '#ffffff')}
        />
      )}
    </div>
  )
}

interface ShowcaseProps {
  /**
   * '' draws the plain shape instead of a picture.
   */
  readonly url: string
  readonly text: string
  readonly color: string
}

/** For a bubble of which there is only a picture. */
const Showcase = ({ url, text, color }: ShowcaseProps) => (
  <div class={css.showcase} data-key={key}>
    {url === '' ? (
      <span class={css.plain} data-key={`${key}_surface`} />
    ) : (
      <HomeNetworkImage
        url={url}
        width={255}
        height={46}
        fit="contain"
        placeholderStyle="neutral"
        dataKey={`${key}_asset`}
      />
    )}
    <p class={css.message} data-key={`${key}_text`} style={{ color }}>
      {text}
    </p>
  </div>
)
