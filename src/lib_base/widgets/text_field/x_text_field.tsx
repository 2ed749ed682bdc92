import type { ComponentChild, InputHTMLAttributes } from 'preact'
import { useLayoutEffect, useState } from 'preact/hooks'
import type { TextSource } from '../../controller/text_controller'
import { countCharacters } from '../../util/characters'
import { FieldBinding, type FieldRules, type TextSpelling } from './field_binding'
import { useUnsaved } from './use_unsaved'
import css from './x_text_field.module.css'

/** How a field shows its text when that isn't how it is stored. */
export interface TextLook extends TextSpelling {
  /** Drawn over the field's own text, letter on letter. */
  draw(value: string): ComponentChild
}

export interface XTextFieldProps extends Pick<FieldRules, 'filter' | 'maxLength' | 'onChange'> {
  readonly controller: TextSource
  /** 1 is a field without line breaks, a pair grows with its text and then scrolls, 'fill' takes the height it is given. */
  readonly lines?: number | readonly [min: number, max: number] | 'fill'
  /** What `maxLength` counts: characters as people see them, or UTF-16 code units. */
  readonly countBy?: 'characters' | 'units'
  /** Shows how much of `maxLength` is used. The counter is found by this key. */
  readonly counterKey?: string
  readonly placeholder?: string
  /** For who can't see the field's surroundings. */
  readonly label?: string
  readonly disabled?: boolean
  readonly readOnly?: boolean
  /** Nobody loses its text with the app: it is there again, or soon written again. */
  readonly isKept?: boolean
  /** Takes the focus when it appears. */
  readonly autofocus?: boolean
  readonly inputMode?: 'text' | 'numeric' | 'decimal' | 'tel' | 'search'
  readonly autocomplete?: InputHTMLAttributes['autocomplete']
  /** Names the enter key. "next" goes on to the next field; "done", "go" and "search" close the keyboard. */
  readonly enterKeyHint?: 'enter' | 'done' | 'go' | 'next' | 'search' | 'send'
  /** The enter key. Without this and a hint, it starts a new line where there are several. */
  readonly onSubmit?: () => void
  readonly onTap?: () => void
  readonly fieldRef?: (field: HTMLElement | null) => void
  readonly look?: TextLook
  readonly class?: string
  readonly dataKey?: string
}

const countUnits = (text: string) => text.length

/** The text field of every form. Its type, colours and room come from its class. */
export function XTextField(props: XTextFieldProps) {
  const { controller, lines = 1, look, maxLength, enterKeyHint } = props
  const lengthOf = props.countBy === 'units' ? countUnits : countCharacters
  const rules = { maxLength, lengthOf, filter: props.filter, spelling: look, onChange: props.onChange }
  const [binding] = useState(() => new FieldBinding(controller, rules))
  binding.source = controller
  binding.rules = rules
  // Reading them here draws the field anew when they change.
  const { text } = controller
  void controller.selection
  const isUnsaved = useUnsaved(text)
  useLayoutEffect(() => binding.show())
  useLayoutEffect(() => {
    if (props.autofocus) binding.field?.focus({ preventScroll: true })
    if (!controller.selection) return
    // No event of the field tells when only its cursor moves.
    const follow = () => document.activeElement === binding.field && binding.readSelection()
    document.addEventListener('selectionchange', follow)
    return () => document.removeEventListener('selectionchange', follow)
  }, [])

  const attach = (field: HTMLInputElement | HTMLTextAreaElement | null) => {
    binding.field = field
    props.fieldRef?.(field)
  }
  const submit = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.isComposing || !(props.onSubmit || isAction(enterKeyHint))) return
    event.preventDefault()
    if (enterKeyHint === 'next') fieldAfter(binding.field)?.focus()
    else if (enterKeyHint !== 'send') binding.field?.blur()
    props.onSubmit?.()
  }
  const shared = {
    class: css.input,
    'data-key': props.dataKey,
    'data-unsaved': props.isKept ? undefined : isUnsaved,
    'aria-label': props.label,
    placeholder: props.placeholder,
    disabled: props.disabled,
    readOnly: props.readOnly,
    inputMode: props.inputMode,
    enterKeyHint,
    autocomplete: props.autocomplete ?? 'off',
    onInput: () => binding.read(),
    onCompositionStart: () => binding.compose(true),
    onCompositionEnd: () => binding.compose(false),
    onKeyDown: submit,
    onClick: props.onTap,
    onScroll: look && followScroll,
  } as const
  const [min, max] = typeof lines === 'object' ? lines : [lines, lines]
  const value = look ? look.toField(text) : text
  return (
    <label class={[css.field, props.class].filter(Boolean).join(' ')} data-lines={lines}>
      <span class={css.area} style={{ '--min-lines': min, '--max-lines': max }}>
        {(look || lines !== 1) && (
          <span class={css.shadow} aria-hidden="true">
            {look ? look.draw(value) : value}
            {'\u200b'}
          </span>
        )}
        {lines === 1 ? <input {...shared} ref={attach} /> : <textarea {...shared} ref={attach} rows={1} />}
      </span>
      {props.counterKey && (
        <span class={css.counter} data-key={props.counterKey} aria-hidden="true">
          {lengthOf(text)}/{maxLength}
        </span>
      )}
    </label>
  )
}

const isAction = (hint: XTextFieldProps['enterKeyHint']) => hint !== undefined && hint !== 'enter'

function fieldAfter(field: HTMLElement | null): HTMLElement | undefined {
  const fields = [...document.querySelectorAll<HTMLElement>('input:enabled, textarea:enabled')]
  return field ? fields[fields.indexOf(field) + 1] : undefined
}

function followScroll({ currentTarget: field }: { currentTarget: HTMLElement }): void {
  const shadow = field.previousElementSibling as HTMLElement
  shadow.style.translate = `${-field.scrollLeft}px ${-field.scrollTop}px`
}
