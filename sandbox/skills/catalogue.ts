/** What companions offer and users take interest in. */
export interface CatalogueSkill {
  readonly id: string
  readonly name: string
  readonly tagLabel: string
  readonly iconUrl: string
  readonly keywords: readonly string[]
  /** What a price is for: a round, an hour, a song. */
  readonly unit: string
  /** How good one can be at it, the best last; or what a voice is like. */
  readonly levels: readonly SkillLevel[]
}

export interface SkillLevel {
  readonly id: string
  readonly name: string
  /** Who may claim it. */
  readonly genderScope: 'MALE' | 'FEMALE' | 'ALL'
}

export interface SkillGroup {
  readonly id: string
  readonly name: string
  /** Marks its skills on cards. */
  readonly color: string
  readonly skills: readonly CatalogueSkill[]
}

const levels = (
  kind: string,
  names: readonly string[],
  genderScope: SkillLevel['genderScope'] = 'ALL',
): readonly SkillLevel[] => names.map((name, at) => ({ id: `${kind}-${at + 1}`, name, genderScope }))

const ranks = levels('rank', ['黄金', '铂金', '钻石', '大师', '宗师'])
const voices = [
  ...levels('female-voice', ['邻家音', '甜美音', '御姐音'], 'FEMALE'),
  ...levels('male-voice', ['少年音', '磁性音', '低音炮'], 'MALE'),
  ...levels('voice', ['自然音']),
]
const grades = levels('grade', ['新手友好', '经验丰富', '金牌'])

type Row = readonly [id: string, name: string, unit: string, keywords: string]

const group = (
  id: string,
  name: string,
  color: string,
  tagLabel: string,
  skillLevels: readonly SkillLevel[],
  rows: readonly Row[],
): SkillGroup => ({
  id,
  name,
  color,
  skills: rows.map(([skillId, skillName, unit, keywords]) => ({
    id: skillId,
    name: skillName,
    tagLabel,
    iconUrl: `/media/skills/${skillId}.webp`,
    keywords: keywords.split(' '),
    unit,
    levels: skillLevels,
  })),
})

/** The games are nobody's: their names were made up. */
export const skillGroups: readonly SkillGroup[] = [
  group('mobile', '热门手游', '#23C562', '手游', ranks, [
    ['canyon', '云峡争锋', '局', '五排 打野 辅助 上分'],
    ['island', '孤岛突围', '局', '四排 狙击 跳伞'],
    ['party', '蹦跳派对', '局', '闯关 欢乐 双人'],
    ['starchess', '星棋对阵', '局', '自走棋 运营'],
    ['racing', '疾风赛道', '局', '赛车 漂移'],
    ['hide', '躲猫猫乱斗', '局', '变身 欢乐'],
  ]),
  group('computer', '端游主机', '#5B7CFA', '端游', ranks, [
    ['towers', '晶塔之战', '局', '上单 打野 排位'],
    ['squad', '暗哨小队', '局', '射击 指挥 报点'],
    ['blocks', '方块小镇', '小时', '建造 联机'],
    ['raid', '群星远征', '小时', '团本 开荒'],
    ['cabin', '荒野木屋', '小时', '生存 联机 种田'],
  ]),
  group('table', '桌游推理', '#FF9F43', '', grades, [
    ['wolf', '狼人夜话', '局', '预言家 发言 推理'],
    ['script', '剧本推理', '场', '剧本 侦探 沉浸'],
    ['draw', '你画我猜', '局', '画画 欢乐'],
    ['gomoku', '五子棋', '局', '下棋 休闲'],
  ]),
  group('voice', '声音陪伴', '#FF7AA8', '', voices, [
    ['talk', '连麦聊天', '半小时', '唠嗑 解闷'],
    ['sing', '点歌唱歌', '首', '音乐 歌手 麦霸'],
    ['sleep', '哄睡晚安', '半小时', '故事 助眠 睡前'],
    ['wake', '叫醒服务', '次', '早起 闹钟'],
    ['listen', '情绪树洞', '半小时', '倾听 安慰 心事'],
  ]),
  group('daily', '生活搭子', '#12B5CB', '', grades, [
    ['film', '一起看剧', '小时', '电影 综艺'],
    ['study', '学习打卡', '小时', '自习 番茄钟 监督'],
    ['sport', '运动打卡', '次', '跑步 拉伸 健身'],
    ['language', '口语陪练', '半小时', '英语 粤语 外语'],
  ]),
]

export const allSkills: readonly CatalogueSkill[] = skillGroups.flatMap(({ skills }) => skills)

export const findSkill = (id: string): CatalogueSkill | undefined =>
  allSkills.find((skill) => skill.id === id)

/** What a companion of that gender may claim. */
export const levelsFor = (skillId: string, gender: string): readonly SkillLevel[] =>
  findSkill(skillId)?.levels.filter(({ genderScope }) => ['ALL', gender].includes(genderScope)) ?? []

export const groupOf = (skillId: string): SkillGroup | undefined =>
  skillGroups.find(({ skills }) => skills.some(({ id }) => id === skillId))

/** The ones most people ask for, for whoever hasn't said what they like. */
const favourites = [
  'canyon',
  'talk',
  'island',
  'sing',
  'towers',
  'party',
  'squad',
  'wolf',
  'sleep',
  'starchess',
  'film',
  'blocks',
]

/** What the user likes comes first. */
export function popularSkills(interestIds: readonly string[]): readonly CatalogueSkill[] {
  const ids = new Set([...interestIds, ...favourites])
  return [...ids].flatMap((id) => findSkill(id) ?? [])
}
