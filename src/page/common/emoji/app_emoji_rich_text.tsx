import type { CSSProperties } from 'preact'
import { px } from '../../../lib_base/ext/px'
import { LoadImage } from '../../../lib_base/widgets/basic/load_image'
import { type AppEmojiEntry, parseAppEmojiText } from '../../../model/common/app_emoji'
import css from './app_emoji.module.css'

export interface AppEmojiRichTextProps {
  readonly text: string
  readonly style?: CSSProperties
  /** In pixels; fitting the text when left out. */
  readonly emojiSize?: number
  /** More lines are cut with an ellipsis. */
  readonly maxLines?: number
  readonly dataKey?: string
}

/** Nobody can write so many emoji. A message full of them would keep its chat, and the list of chats, from opening. */
const mostPieces = 500

/** A comma after a picture stays on the picture's line. */
const closingMarks = /^[\p{Pe}\p{Pf}\p{Po}]+/u
const marksOf = (text = '') => closingMarks.exec(text)?.[0] ?? ''

/** A text with its emoji as pictures. */
export function AppEmojiRichText({ text, style, emojiSize, maxLines, dataKey }: AppEmojiRichTextProps) {
  const pieces = parseAppEmojiText(text)
  const rest = pieces.slice(mostPieces).map(({ text: words, entry }) => entry?.token ?? words)
  const segments = [...pieces.slice(0, mostPieces), { text: rest.join(''), entry: undefined }]
  return (
    <span
      class={css.text}
      data-key={dataKey}
      data-cut={maxLines !== undefined || undefined}
      style={{ ...style, WebkitLineClamp: maxLines }}
    >
      {segments.map(({ text: words, entry }, at) =>
        entry ? (
          <span key={at} class={css.together}>
            <InlineEmoji entry={entry} size={emojiSize} dataKey={`app_emoji_inline_${entry.id}_${at}`} />
            {marksOf(segments[at + 1]?.text)}
          </span>
        ) : (
          words.slice(segments[at - 1]?.entry ? marksOf(words).length : 0)
        ),
      )}
    </span>
  )
}

const InlineEmoji = ({ entry, size, dataKey }: { entry: AppEmojiEntry; size?: number; dataKey: string }) => (
  <span
    class={css.inline}
    role="img"
    aria-label={entry.name}
    data-key={dataKey}
    style={size === undefined ? undefined : { width: px(size), height: px(size) }}
  >
    <LoadImage
      url={entry.assetPath}
      width="100%"
      height="100%"
      fit="contain"
      fadeInMs={0}
      errorBuilder={() => entry.token}
    />
  </span>
)
