import { useLayoutEffect, useRef } from 'preact/hooks'
import { px } from '../../../lib_base/ext/px'
import { assetUrl } from '../../../lib_base/util/asset_url'
import type { AppEmojiTextEditingController } from '../../../logic/common/app_emoji_text_editing_controller'
import css from './app_emoji.module.css'
import { emojiOf, readField, splitCharacters, toCharacters } from './emoji_characters'

export interface AppEmojiTextFieldProps {
  readonly controller: AppEmojiTextEditingController
  readonly placeholder?: string
  readonly fontSize?: number
  readonly lineHeight?: number
  /** The field grows with its text up to this many lines, then scrolls. */
  readonly maxLines?: number
  /** Counted in the text as it is sent. */
  readonly maxLength?: number
  readonly enterKeyHint?: 'send' | 'enter' | 'done'
  /** The enter key; without it, enter starts a new line. */
  readonly onSubmit?: () => void
  readonly onFocus?: () => void
  readonly fieldRef?: (field: HTMLTextAreaElement | null) => void
  readonly dataKey?: string
}

/**
 * A text field that shows emoji. It is the browser's own, so cursor, wrapping, pinyin and keyboard are too; a layer
 * with the same text over it draws the pictures.
 */
export function AppEmojiTextField(props: AppEmojiTextFieldProps) {
  const { controller, fontSize = 15, lineHeight = 24, maxLines = 4 } = props
  const field = useRef<HTMLTextAreaElement>(null)
  const pictures = useRef<HTMLDivElement>(null)
  const characters = toCharacters(controller.text)
  const [start, end] = controller.selection

  // What was set from outside, such as an emoji of the panel, goes into the field with its cursor.
  useLayoutEffect(() => {
    const element = field.current
    if (!element || isComposing(element)) return
    const now = readField(element)
    if (now.text === controller.text && now.start === start && now.end === end) {
      // A token typed letter by letter has become an emoji.
      if (element.value === characters) return
    }
    element.value = characters
    if (start >= 0) {
      const at = (offset: number) => toCharacters(controller.text.slice(0, offset)).length
      element.setSelectionRange(at(start), at(end))
    }
  }, [characters, start, end, controller])

  const read = () => {
    const element = field.current
    if (!element || isComposing(element)) return
    const value = readField(element)
    if (
      props.maxLength !== undefined &&
      value.text.length > props.maxLength &&
      value.text.length > controller.text.length
    ) {
      element.value = characters
      const at = toCharacters(controller.text.slice(0, controller.selection[1])).length
      element.setSelectionRange(at, at)
      return
    }
    controller.value = value
  }

  return (
    <div
      class={css.field}
      style={{ fontSize: px(fontSize), lineHeight: px(lineHeight), maxHeight: px(lineHeight * maxLines) }}
    >
      <div class={css.pictures} ref={pictures} aria-hidden="true">
        {splitCharacters(characters).map((piece, at) => {
          const entry = emojiOf(piece)
          if (!entry) return piece
          return (
            <span
              key={at}
              class={css.typed}
              data-key={`app_emoji_input_${entry.id}_${at}`}
              style={{ backgroundImage: `url("${assetUrl(entry.assetPath)}")` }}
            >
              {piece}
            </span>
          )
        })}
        {'\u200b'}
      </div>
      <textarea
        ref={(element) => {
          field.current = element
          props.fieldRef?.(element)
        }}
        class={css.input}
        data-key={props.dataKey}
        placeholder={props.placeholder}
        enterkeyhint={props.enterKeyHint}
        rows={1}
        onInput={read}
        onSelect={read}
        onCompositionStart={(event) => setComposing(event.currentTarget, true)}
        onCompositionEnd={(event) => {
          setComposing(event.currentTarget, false)
          read()
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.isComposing || !props.onSubmit) return
          event.preventDefault()
          props.onSubmit()
        }}
        onFocus={props.onFocus}
        onScroll={(event) => {
          pictures.current?.style.setProperty('--scrolled', `${-event.currentTarget.scrollTop}px`)
        }}
      />
    </div>
  )
}

// While pinyin is composed the field belongs to the keyboard; changing it would break the word off.
const composing = new WeakSet<HTMLTextAreaElement>()
const isComposing = (field: HTMLTextAreaElement) => composing.has(field)
const setComposing = (field: HTMLTextAreaElement, is: boolean) =>
  is ? composing.add(field) : composing.delete(field)
