const segments = new Intl.Segmenter('zh')
/** The most UTF-16 code units that one character takes. A family with its colours of skin takes 19. */
const mostPlaces = 20
/** Long texts are cut into such pieces: on a whole one the segmenter takes the square of its time. */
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
      // The character may go on in the next piece.
      if (!isLast && start + segment.length === end && segment.length <= mostPlaces) break
      if (segment.length <= mostPlaces) yield segment
      else yield* segment.match(/.{1,10}/gsu) ?? []
      start += segment.length
    }
  }
}

export const charactersOf = (text: string): readonly string[] => [...eachCharacter(text)]

export const countCharacters = (text: string): number => charactersOf(text).length

/** Takes no longer for a long text than for a short one. */
export const isLongerThan = (text: string, count: number): boolean =>
  text.length > count * mostPlaces || countCharacters(text) > count

/** Twenty or more marks on a character: accents, colours of skin, joiners, two vowels of Thai and Lao. */
const endlessMarks =
  /([\u200d\p{M}\p{EMod}\p{Gr_Ext}\u0e33\u0eb3]{19})[\u200d\p{M}\p{EMod}\p{Gr_Ext}\u0e33\u0eb3]+/gu

/** Chinese punctuation or joined letters without a blank: the browser takes the square of its time. */
const endlessWords = /[\u3001-\u301f\uff01-\uff60\p{scx=Arab}\p{scx=Syrc}\p{scx=Nkoo}]{100}/gu
/** How much of one text is drawn. Nobody may write so much. */
const mostDrawn = 10_000

/** The text as it is shown. Thousands of marks on a letter, or of commas in a row, would freeze the page. */
export function easilyDrawn(text: string): string {
  if (text.length <= mostPlaces) return text
  return text.replace(endlessMarks, '$1').slice(0, mostDrawn).replace(endlessWords, '$& ')
}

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
