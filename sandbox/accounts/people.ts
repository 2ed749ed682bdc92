import type { Account } from './accounts'

type Row = readonly [name: string, gender: 'MALE' | 'FEMALE', birthDate: string, city: string, about: string]

const rows: readonly Row[] = [
  ['晚晚', 'FEMALE', '2001-04-12', '成都', '声音很甜，脾气很好，五排缺辅助喊我'],
  ['阿泽', 'MALE', '1999-09-03', '杭州', '打野十年老将，带你上分不带情绪'],
  ['小满', 'FEMALE', '2002-05-21', '广州', '睡前可以陪你聊聊天'],
  ['北川', 'MALE', '1998-11-30', '北京', '低音炮，喜欢唱老歌'],
  ['柚子茶', 'FEMALE', '2000-07-08', '上海', '双排快乐就好，输了算我的'],
  ['江停', 'MALE', '2000-02-17', '武汉', '理性指挥，感性发挥'],
  ['桃桃乌龙', 'FEMALE', '2003-01-26', '长沙', '爱吃辣，也爱唠嗑'],
  ['陆野', 'MALE', '1997-06-14', '西安', '退役选手，专治各种不服'],
  ['星野', 'FEMALE', '1999-12-05', '南京', '会弹吉他，会讲故事'],
  ['老陈', 'MALE', '1995-03-22', '重庆', '下班了就想开两把'],
  ['鹿鸣', 'FEMALE', '2001-10-10', '苏州', '温柔陪伴，不催不赶'],
  ['顾南风', 'MALE', '2001-08-19', '深圳', '狙击手，稳'],
  ['糯米', 'FEMALE', '2002-11-11', '厦门', '麦霸一枚，点歌请说'],
  ['迟早', 'MALE', '1999-05-01', '天津', '迟到早退，但绝不挂机'],
  ['云朵', 'FEMALE', '2000-09-27', '昆明', '新人求带，认真学习中'],
  ['秦岭', 'MALE', '1996-12-24', '郑州', '上单一座山'],
]

/** Who lives here from the start. They sign in by SMS like anybody else: 13800000001, 13800000002, and so on. */
export const people: readonly Partial<Account>[] = rows.map(
  ([nickname, gender, birthDate, city, introduction], at) => ({
    nickname,
    gender,
    birthDate,
    city,
    introduction,
    avatar: portraitPath(gender, at + 1),
    mobile: `138000000${String(at + 1).padStart(2, '0')}`,
    ...(at < 2 && linksOf(at + 1)),
    newUser: false,
    needCompleteProfile: false,
  }),
)

/** The first two have accounts with the other platforms as well. */
function linksOf(number: number): Partial<Account> {
  return { wechatUnionId: `wechat-${number}`, qqOpenId: `qq-${number}`, douyinOpenId: `douyin-${number}` }
}

export function portraitPath(gender: string, seed: number): string {
  return `/media/portraits/${gender === 'FEMALE' ? 'f' : 'm'}${seed}.svg`
}
