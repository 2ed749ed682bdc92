import { charactersOf } from '../../lib_base/util/characters'

/** One emoji of the app's own set. Texts hold its token, such as [微笑]; only the app turns it into a picture. */
export interface AppEmojiEntry {
  readonly id: string
  readonly token: string
  /** The token without its brackets. */
  readonly name: string
  readonly assetPath: string
}

const names = [
  '龇牙 调皮 流汗 偷笑 再见 敲打 擦汗 猪头 玫瑰 流泪',
  '大哭 嘘 酷 抓狂 委屈 便便 炸弹 菜刀 可爱 色',
  '害羞 得意 吐 微笑 怒 尴尬 惊恐 冷汗 爱心 示爱',
  '白眼 傲慢 难过 惊讶 疑问 困 么么哒 憨笑 爱情 衰',
  '撇嘴 阴险 奋斗 发呆 右哼哼 抱抱 坏笑 飞吻 鄙视 晕',
  '大兵 可怜 强 弱 握手 胜利 抱拳 凋谢 米饭 蛋糕',
  '西瓜 啤酒 瓢虫 勾引 OK 爱你 咖啡 月亮 刀 发抖',
  '差劲 拳头 心碎了 太阳 礼物 皮球 骷髅 挥手 闪电 饥饿',
  '咒骂 折磨 抠鼻 鼓掌 糗大了 左哼哼 打哈欠 快哭了 吓 篮球',
  '乒乓 NO 跳跳 怄火 转圈 磕头 回头 跳绳 激动 街舞',
  '献吻 左太极 右太极 闭嘴 猫咪 红双喜 鞭炮 红灯笼 麻将 麦克风',
  '礼品袋 信封 象棋 彩带 蜡烛 爆筋 棒棒糖 奶瓶 面条 香蕉',
  '飞机 左车头 车厢 右车头 多云 下雨 钞票 熊猫 灯泡 风车',
  '闹钟 雨伞 彩球 钻戒 沙发 纸巾 手枪 青蛙 删除 汽车',
  '睡觉 药',
].flatMap((row) => row.split(' '))

export const appEmojiEntries: readonly AppEmojiEntry[] = names.map((name, at) => {
  const id = `emoji_${String(at + 1).padStart(3, '0')}`
  return { id, token: `[${name}]`, name, assetPath: `assets/emoji/${id}.png` }
})

const byToken = new Map(appEmojiEntries.map((entry) => [entry.token, entry]))

export const findAppEmojiByToken = (text: string): AppEmojiEntry | undefined => byToken.get(text.trim())

export const isAppEmojiToken = (text: string): boolean => findAppEmojiByToken(text) !== undefined

/** A text field's text with its selection, in UTF-16 code units; -1 where nothing is selected. */
export interface TextFieldValue {
  readonly text: string
  readonly start: number
  readonly end: number
}

function selectionOf({ text, start, end }: TextFieldValue): readonly [number, number] {
  if (start < 0 || end < 0) return [text.length, text.length]
  const within = (offset: number) => Math.min(offset, text.length)
  return [within(Math.min(start, end)), within(Math.max(start, end))]
}

function replace(text: string, start: number, end: number, words: string): TextFieldValue {
  const cursor = start + words.length
  return { text: text.slice(0, start) + words + text.slice(end), start: cursor, end: cursor }
}

/** Puts the emoji in the place of the selection, with the cursor after it. */
export function insertAppEmojiToken(value: TextFieldValue, entry: AppEmojiEntry): TextFieldValue {
  const [start, end] = selectionOf(value)
  return replace(value.text, start, end, entry.token)
}

/** What the panel's delete key does: it removes the selection, else the emoji or the character before the cursor. */
export function deleteAppEmojiBeforeSelection(value: TextFieldValue): TextFieldValue {
  const [start, end] = selectionOf(value)
  if (start !== end) return replace(value.text, start, end, '')
  if (start === 0) return value
  const before = value.text.slice(0, start)
  const token = before.endsWith(']') ? before.slice(before.lastIndexOf('[')) : ''
  if (byToken.has(token)) return replace(value.text, start - token.length, start, '')
  const character = charactersOf(before).at(-1) ?? ''
  return replace(value.text, start - character.length, start, '')
}

export interface AppEmojiTextSegment {
  /** '' for an emoji. */
  readonly text: string
  readonly entry?: AppEmojiEntry
}

/** A text in pieces, its emoji apart. Bracketed words that are no emoji are pieces of their own. */
export const parseAppEmojiText = (text: string): readonly AppEmojiTextSegment[] =>
  text
    .split(/(\[[^[\]\s]+\])/)
    .filter((piece) => piece !== '')
    .map((piece) => {
      const entry = byToken.get(piece)
      return entry ? { text: '', entry } : { text: piece }
    })

export const containsAppEmojiToken = (text: string): boolean =>
  parseAppEmojiText(text).some((segment) => segment.entry !== undefined)
