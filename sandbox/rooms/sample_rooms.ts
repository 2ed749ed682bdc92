/**
 * The rooms that are open from the start: [name, tag, theme, what lies on its cover, announcement]. Cards have room for
 * six characters of a name.
 */
export type SampleRoom = readonly [
  name: string,
  tag: string,
  themeId: string,
  things: string,
  announcement: string,
]

export const sampleRooms: readonly SampleRoom[] = [
  ['晚安电台', '电台', 'night', '1f399-fe0f 1f319', '十二点前的故事，十二点后的心事'],
  ['云峡五排缺一', '开黑', 'neon', '1f3ae 1f525', '上车报位置，输赢都不骂人'],
  ['点歌台不打烊', '点唱', 'stage', '1f3a4 1f3b6', '打出歌名就唱，跑调不退款'],
  ['狼人高端局', '桌游', 'forest', '1f43a 1f315', '满十二人开局，发言别超过两分钟'],
  ['失眠者联盟', '陪伴', 'night', '1f4a4 2b50', '睡着了不用说再见'],
  ['不加班酒馆', '聊天', 'party', '1f378 1f389', '进来先说一件开心的事'],
  ['吉他和海风', '点唱', 'sea', '1f3b8 1f41a', '弹唱为主，偶尔讲讲海边的事'],
  ['孤岛四排上车', '开黑', 'neon', '1fa82 1f3af', '会报点优先，不会我教'],
  ['深夜食堂', '聊天', 'party', '1f35c 1f37b', '报菜名大赛每晚十点'],
  ['推理本午夜场', '桌游', 'forest', '1f50d 1f56f-fe0f', '新人本，不剧透'],
  ['情歌王的客厅', '点唱', 'stage', '1f496 1f3a4', '合唱请先上麦'],
  ['一起背单词', '学习', 'sea', '1f4da 1f4d6', '二十五分钟静音，五分钟闲聊'],
  ['萌新互助小组', '交友', 'party', '1f423 1f49a', '第一次来？先打个招呼'],
  ['晶塔训练营', '开黑', 'neon', '1f48e 2694-fe0f', '每晚复盘一局'],
  ['猫奴交流大会', '聊天', 'sea', '1f408 1f43e', '晒猫可以插队'],
  ['灵魂画室', '桌游', 'party', '1f3a8 1f58d-fe0f', '画得越丑越受欢迎'],
  ['老歌放映厅', '点唱', 'stage', '1f4fb 1f3b5', '八十年代到千禧年'],
  ['失恋博物馆', '陪伴', 'night', '1f494 1f327-fe0f', '这里没有人催你放下'],
  ['跨城早餐会', '聊天', 'sea', '1f373 2600-fe0f', '七点半，报一下你那儿的天气'],
  ['飙车俱乐部', '开黑', 'neon', '1f3ce-fe0f 1f4a8', '每小时换一张地图'],
  ['星空下的树洞', '陪伴', 'night', '1f31f 1f333', '说出来，就轻一点'],
  ['方言大会', '聊天', 'party', '1f4e2 1f336-fe0f', '听不懂也要笑'],
  ['女生开黑专场', '开黑', 'neon', '1f451 1f3ae', '温柔上分，互相夸夸'],
  ['电影散场后', '聊天', 'night', '1f3ac 1f37f', '剧透前请举手'],
  ['星棋研究所', '桌游', 'forest', '265f-fe0f 1f48e', '今日阵容讨论中'],
  ['乐队排练室', '点唱', 'stage', '1f941 1f3b8', '缺个贝斯，长期招人'],
  ['静音自习室', '学习', 'forest', '270f-fe0f 2615', '只有翻书声'],
  ['生日快乐屋', '交友', 'party', '1f382 1f381', '今天谁过生日？全场送歌'],
  ['叫醒登记处', '陪伴', 'sea', '23f0 2600-fe0f', '留下时间，明早见'],
  ['群星舰队集结', '开黑', 'night', '1f680 1fa90', '今晚开荒第三关'],
]

export interface RoomTheme {
  readonly id: string
  readonly name: string
  readonly coverUrl: string
  readonly backgroundUrl: string
}

const theme = (id: string, name: string): RoomTheme => ({
  id,
  name,
  coverUrl: `/media/themes/${id}-cover.webp`,
  backgroundUrl: `/media/themes/${id}.webp`,
})

export const roomThemes: readonly RoomTheme[] = [
  theme('night', '星夜'),
  theme('neon', '霓虹'),
  theme('stage', '舞台'),
  theme('forest', '森林'),
  theme('party', '派对'),
  theme('sea', '海边'),
]
