/*
 * Defines the kinds of decoration and the tabs that present them. A tab sent by the back end keeps
 * its own label and description, and gaps are filled from the app's words for its type. The same
 * words give the full default list of tabs.
 */
import { by, from, jsonRecord } from '../../lib_base/util/json_record'
import { readMember, readText } from '../../lib_base/util/record_reader'

/** What the mall sells, in the order of its tabs. */
export const DecorationMallTabType = {
  avatarFrame: 'AVATAR_FRAME',
  chatBubble: 'CHAT_BUBBLE',
  entryBanner: 'ENTRY_BANNER',
  mount: 'MOUNT',
} as const
export type DecorationMallTabType = keyof typeof DecorationMallTabType

/**
 * Whatever isn't a known type becomes `avatarFrame`, so callers never have to handle an unknown
 * tab.
 */
export const readDecorationMallTabType = (value: unknown): DecorationMallTabType =>
  readMember(value, DecorationMallTabType, 'avatarFrame', { byName: true })

interface Words {
  readonly label: string
  readonly description: string
}

/**
 * The order of the keys is the order of the default tabs.
 */
const words: Readonly<Record<DecorationMallTabType, Words>> = {
  avatarFrame: { label: '头像框', description: '点亮主页身份感' },
  chatBubble: { label: '消息框', description: '聊天更有氛围' },
  entryBanner: { label: '入场横幅', description: '进房出场更吸睛' },
  mount: { label: '坐骑', description: '沉浸式尊享座驾' },
}

/** A tab of the mall, in the back end's words or in the app's own. */
export class DecorationMallTabItem extends jsonRecord({
  type: by(readDecorationMallTabType, 'type', 'value'),
  label: from(({ label, type, value }) => readText(label, wordsFor(type ?? value).label)),
  description: from(({ description, type, value }) =>
    readText(description, wordsFor(type ?? value).description),
  ),
}) {
  static fromType = (type: unknown): DecorationMallTabItem => DecorationMallTabItem.fromJson({ type })
}

/**
 * Has to stand above the list below, which reads its tabs, and so calls this, while the module
 * loads.
 */
const wordsFor = (type: unknown): Words => words[readDecorationMallTabType(type)]

export const decorationMallTabs: readonly DecorationMallTabItem[] = Object.keys(words).map(
  DecorationMallTabItem.fromType,
)
