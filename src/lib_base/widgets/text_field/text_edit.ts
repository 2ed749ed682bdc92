import { charactersOf, startOfCharacter } from '../../util/characters'

/** A text after something was typed or pasted, with the cursor behind that. */
export interface TextEdit {
  readonly text: string
  readonly cursor: number
}

/** Another text in the place of the edited one. The cursor stays before the words that it stood before. */
export function rewrite({ text, cursor }: TextEdit, other: string): TextEdit {
  const after = text.length - cursor
  let same = 0
  while (same < after && same < other.length && text.at(-1 - same) === other.at(-1 - same)) same++
  return { text: other, cursor: other.length - same }
}

/** Cuts what was put in down to what fits. What stood there before stays, however long it is. */
export function keepWhatFits(
  before: string,
  edit: TextEdit,
  maxLength: number,
  lengthOf: (text: string) => number,
): TextEdit {
  if (lengthOf(edit.text) <= maxLength) return edit
  const head = edit.text.slice(0, edit.cursor)
  const tail = edit.text.slice(edit.cursor)
  const headBefore = before.slice(0, Math.max(0, before.length - tail.length))
  let start = 0
  while (start < headBefore.length && headBefore[start] === head[start]) start++
  start = startOfCharacter(head, start)

  let kept = head.slice(0, start)
  let room = maxLength - lengthOf(kept + tail)
  for (const character of charactersOf(head.slice(start))) {
    room -= lengthOf(character)
    if (room < 0) break
    kept += character
  }
  return { text: kept + tail, cursor: kept.length }
}
