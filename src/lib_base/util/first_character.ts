const segments = new Intl.Segmenter('zh')

/** The first character as a reader sees it: an emoji of several parts stays whole. '' for a blank text. */
export const firstCharacter = (text: string): string =>
  segments.segment(text.trim())[Symbol.iterator]().next().value?.segment ?? ''
