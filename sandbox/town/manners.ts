/** How somebody talks. */
export type Manner = 'sweet' | 'gentle' | 'brief' | 'funny'

const people: Readonly<Record<Exclude<Manner, 'brief'>, string>> = {
  sweet: `晚晚 柚子茶 糯米 云朵 南栀 半糖 青柠 夏沫 甜筒 白桃苏打 楚小乔 江小白兔 芝芝莓莓 朵朵花开 小熊软糖 宁宁
    米粒 雪梨`,
  gentle: `小满 北川 星野 鹿鸣 许知意 阿梨姐姐 何以安 闻舟 拾光 贺兰 月见 叶知秋 顾念 裴野 温言 棠梨 山茶 易安`,
  funny: `桃桃乌龙 老陈 迟早 小鹿不乖 大壮 周末 小铃铛 宋一鸣 铁柱 洛洛 橙子汽水 韩非鱼 可乐不加冰 方知行 乔麦 陈皮糖
    初七`,
}

const manners = new Map(
  Object.entries(people).flatMap(([manner, names]) =>
    names.split(/\s+/).map((name) => [name, manner as Manner] as const),
  ),
)

/** All others don't say much. */
export const mannerOf = (nickname: string): Manner => manners.get(nickname) ?? 'brief'
