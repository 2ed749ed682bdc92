const segments = new Intl.Segmenter('zh')
/** In UTF-16 code units. A family with its colours of skin takes 19. */
const mostPlaces = 20
/** Through a whole long text the segmenter takes the square of its time. */
const stretch = 500

/**
 * Characters as a reader sees them: an emoji of several parts is one. What takes more than twenty places counts as
 * several, or one letter with a hundred thousand accents would pass every limit.
 */
function* eachCharacter(text: string): Generator<string> {
  for (let start = 0; start < text.length; ) {
    const isLast = start + stretch >= text.length
    const part = text.slice(start, start + stretch)
    const end = start + (isLast ? part : part.replace(/[\ud800-\udbff]$/, '')).length
    for (const { segment } of segments.segment(text.slice(start, end))) {
      // The next stretch may go on with this character.
      if (!isLast && start + segment.length === end && segment.length <= mostPlaces) break
      if (segment.length <= mostPlaces) yield segment
      else yield* segment.match(/.{1,10}/gsu) ?? []
      start += segment.length
    }
  }
}

export const charactersOf = (text: string): readonly string[] => [...eachCharacter(text)]

export const countCharacters = (text: string): number => charactersOf(text).length

/** Takes no longer for a text of any length. */
export const isLongerThan = (text: string, count: number): boolean =>
  text.length > count * mostPlaces || countCharacters(text) > count

/** What belongs to the character before it: accents, and colours of skin. */
const endlessMarks = /([\p{M}\p{EMod}]{19})[\p{M}\p{EMod}]+/gu

/** The text as it is shown. Thousands of marks on one letter stand still whoever draws them. */
export const withoutEndlessMarks = (text: string): string =>
  text.length <= mostPlaces ? text : text.replace(endlessMarks, '$1')

function firstCharacters(text: string, count: number): string {
  let kept = ''
  for (const character of eachCharacter(text)) {
    if (count-- <= 0) break
    kept += character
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
