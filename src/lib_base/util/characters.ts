const segments = new Intl.Segmenter('zh')

// Characters as a reader sees them: an emoji of several parts is one.

export const charactersOf = (text: string): readonly string[] =>
  Array.from(segments.segment(text), ({ segment }) => segment)

export const countCharacters = (text: string): number => charactersOf(text).length

function firstCharacters(text: string, count: number): string {
  if (text.length <= count) return text
  let kept = ''
  for (const { segment } of segments.segment(text)) {
    if (count-- <= 0) break
    kept += segment
  }
  return kept
}

/** '' for a blank text. */
export const firstCharacter = (text: string): string => firstCharacters(text.trim(), 1)

/** Where the character begins that the offset lies in. */
export const startOfCharacter = (text: string, offset: number): number =>
  segments.segment(text).containing(offset)?.index ?? offset

/** Without line breaks, with one blank for several. */
export const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()

export const digitsOf = (text: string): string => text.replace(/\D/g, '')
