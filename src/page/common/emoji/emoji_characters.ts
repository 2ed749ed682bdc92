import { appEmojiEntries, parseAppEmojiText } from '../../../model/common/app_emoji'

// In a text field an emoji is one private character of a blank font, so that the browser moves over it, deletes it
// and wraps it as one.

const first = 0xe001
const emojiCharacters = new RegExp(
  `[${String.fromCharCode(first)}-${String.fromCharCode(first + appEmojiEntries.length - 1)}]`,
  'g',
)

export const emojiOf = (character: string) => appEmojiEntries[character.charCodeAt(0) - first]

const characterOf = (at: number) => String.fromCharCode(first + at)

/** The plain text with its tokens as characters. */
export const toCharacters = (text: string): string =>
  parseAppEmojiText(text)
    .map(({ text: words, entry }) => (entry ? characterOf(appEmojiEntries.indexOf(entry)) : words))
    .join('')

export const toTokens = (characters: string): string =>
  characters.replace(emojiCharacters, (character) => emojiOf(character)?.token ?? '')

/** The field's text in pieces: words, and single emoji characters. */
export const splitCharacters = (characters: string): readonly string[] =>
  characters.split(new RegExp(`(${emojiCharacters.source})`)).filter((piece) => piece !== '')
