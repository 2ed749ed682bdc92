import type { Account, Accounts } from './accounts'

type Row = readonly [
  name: string,
  gender: 'MALE' | 'FEMALE',
  birthDate: string,
  city: string,
  about: string,
  /** What the person offers as a companion, by ids of the skill catalogue. */
  skills: string,
]

const rows: readonly Row[] = [
  ['晚晚', 'FEMALE', '2001-04-12', '成都', '声音很甜，脾气很好，五排缺辅助喊我', 'canyon talk sing'],
  ['阿泽', 'MALE', '1999-09-03', '杭州', '打野十年老将，带你上分不带情绪', 'canyon towers'],
  ['小满', 'FEMALE', '2002-05-21', '广州', '睡前可以陪你聊聊天', 'sleep talk'],
  ['北川', 'MALE', '1998-11-30', '北京', '低音炮，喜欢唱老歌', 'sing listen'],
  ['柚子茶', 'FEMALE', '2000-07-08', '上海', '双排快乐就好，输了算我的', 'island party'],
  ['江停', 'MALE', '2000-02-17', '武汉', '理性指挥，感性发挥', 'squad island'],
  ['桃桃乌龙', 'FEMALE', '2003-01-26', '长沙', '爱吃辣，也爱唠嗑', 'talk party film'],
  ['陆野', 'MALE', '1997-06-14', '西安', '退役选手，专治各种不服', 'squad towers'],
  ['星野', 'FEMALE', '1999-12-05', '南京', '会弹吉他，会讲故事', 'sing sleep'],
  ['老陈', 'MALE', '1995-03-22', '重庆', '下班了就想开两把', 'canyon raid'],
  ['鹿鸣', 'FEMALE', '2001-10-10', '苏州', '温柔陪伴，不催不赶', 'listen talk'],
  ['顾南风', 'MALE', '2001-08-19', '深圳', '狙击手，稳', 'squad island'],
  ['糯米', 'FEMALE', '2002-11-11', '厦门', '麦霸一枚，点歌请说', 'sing draw'],
  ['迟早', 'MALE', '1999-05-01', '天津', '迟到早退，但绝不挂机', 'racing canyon'],
  ['云朵', 'FEMALE', '2000-09-27', '昆明', '新人求带，认真学习中', 'party blocks'],
  ['秦岭', 'MALE', '1996-12-24', '郑州', '上单一座山', 'canyon towers'],
  ['南栀', 'FEMALE', '2001-06-02', '福州', '法师专精，走位风骚但不送', 'canyon starchess'],
  ['半糖', 'FEMALE', '2002-08-15', '杭州', '甜度刚好，笑点很低', 'party talk draw'],
  ['许知意', 'FEMALE', '1998-03-09', '北京', '播音专业，念诗给你听', 'sleep listen'],
  ['沈星河', 'MALE', '2000-10-28', '成都', '指挥位，报点清楚，节奏交给我', 'squad canyon'],
  ['小鹿不乖', 'FEMALE', '2003-02-14', '重庆', '火锅搭子兼野区小偷', 'canyon hide'],
  ['程默', 'MALE', '1997-09-19', '上海', '话少技术好，赢了请我夸你', 'towers starchess'],
  ['阿梨姐姐', 'FEMALE', '1996-05-20', '青岛', '御姐音，治你的起床气', 'wake talk'],
  ['青柠', 'FEMALE', '2002-04-03', '南宁', '跑图看风景，顺便捡垃圾', 'cabin blocks'],
  ['何以安', 'MALE', '1999-01-16', '苏州', '心理学在读，愿意听你讲完', 'listen study'],
  ['夏沫', 'FEMALE', '2000-06-30', '大连', '唱过三百首歌，还差你那首', 'sing film'],
  ['大壮', 'MALE', '1995-11-02', '沈阳', '东北话十级，专业逗乐', 'talk party'],
  ['林深', 'MALE', '2001-03-25', '昆明', '荒野生存爱好者，包你不饿死', 'cabin raid'],
  ['甜筒', 'FEMALE', '2003-07-07', '佛山', '蹦跳派对三百连胜，跟我冲', 'party hide'],
  ['周末', 'MALE', '1998-08-08', '宁波', '只在周末营业？不，我叫周末', 'racing island'],
  ['九月', 'FEMALE', '1999-09-09', '长春', '狼人夜话首席预言家', 'wolf script'],
  ['闻舟', 'MALE', '1996-02-29', '广州', '推理本老玩家，不剧透不贴脸', 'script wolf'],
  ['白桃苏打', 'FEMALE', '2002-12-01', '合肥', '冒泡的那种快乐，双排走起', 'canyon island sing'],
  ['楚小乔', 'FEMALE', '2001-01-18', '武汉', '辅助保命，奶量管够', 'canyon towers'],
  ['拾光', 'MALE', '2000-05-05', '厦门', '会修图会拍照，教你拍出海', 'film language'],
  ['苏打绿豆', 'FEMALE', '2000-12-12', '济南', '监督学习，番茄钟一起走', 'study wake'],
  ['贺兰', 'MALE', '1998-07-27', '银川', '西北风味低音，讲讲大漠星空', 'sleep sing'],
  ['小铃铛', 'FEMALE', '2003-03-16', '无锡', '你画我猜灵魂画手', 'draw gomoku'],
  ['江小白兔', 'FEMALE', '2001-11-23', '贵阳', '一紧张就开大，但总能中', 'canyon party'],
  ['纪寒', 'MALE', '1999-04-14', '哈尔滨', '冷面狙神，暖心队友', 'island squad'],
  ['月见', 'FEMALE', '1997-10-06', '西安', '古风歌单常年更新', 'sing listen'],
  ['宋一鸣', 'MALE', '2002-02-02', '南昌', '赛道漂移，弯道见人品', 'racing party'],
  ['芝芝莓莓', 'FEMALE', '2002-09-18', '深圳', '奶茶三分糖，上分不掺水', 'canyon starchess talk'],
  ['叶知秋', 'FEMALE', '1999-08-31', '南京', '英语八级，陪你开口说', 'language study'],
  ['铁柱', 'MALE', '1996-06-06', '石家庄', '人如其名，坦克专精', 'raid towers'],
  ['洛洛', 'FEMALE', '2003-05-29', '长沙', '夜猫子，一点以后更清醒', 'island film'],
  ['段云起', 'MALE', '1998-12-18', '大理', '佛系运营，后期无敌', 'starchess gomoku'],
  ['橙子汽水', 'FEMALE', '2000-03-03', '温州', '气氛组担当，冷场算我输', 'talk wolf party'],
  ['顾念', 'FEMALE', '1998-01-11', '天津', '睡前故事一千零一夜，今晚讲到第三夜', 'sleep wake'],
  ['谢知非', 'MALE', '2001-07-13', '杭州', '五子棋校冠军，让你两步', 'gomoku starchess'],
  ['阿柒', 'FEMALE', '2002-07-17', '成都', '打野路线背得比课文熟', 'canyon squad'],
  ['裴野', 'MALE', '1997-04-04', '青岛', '海边长大的，嗓子里有浪', 'sing talk'],
  ['朵朵花开', 'FEMALE', '2001-05-15', '昆明', '建房子三小时，拆家三分钟', 'blocks cabin'],
  ['温言', 'MALE', '2000-01-07', '上海', '讲话慢，耐心多，适合新手', 'canyon study'],
  ['小熊软糖', 'FEMALE', '2003-04-22', '珠海', '躲猫猫没人找得到我，除了你', 'hide party'],
  ['赵一刀', 'MALE', '1996-10-10', '太原', '近战猛男，冲锋我先', 'towers raid'],
  ['棠梨', 'FEMALE', '1999-06-19', '扬州', '江南小调，软软地唱', 'sing sleep'],
  ['韩非鱼', 'MALE', '1999-11-11', '洛阳', '逻辑盘，发言三分钟起', 'wolf script'],
  ['可乐不加冰', 'FEMALE', '2002-01-30', '东莞', '落地先捡枪，有药先给你', 'island squad'],
  ['季风', 'MALE', '2001-12-08', '海口', '晨跑打卡，风雨无阻', 'sport wake'],
  ['宁宁', 'FEMALE', '2000-10-17', '宁波', '慢热，熟了之后很吵', 'talk film'],
  ['方知行', 'MALE', '1998-05-26', '合肥', '推理靠直觉，偶尔也靠运气', 'script draw'],
  ['山茶', 'FEMALE', '1998-09-22', '桂林', '瑜伽教练，带你拉伸十分钟', 'sport listen'],
  ['赫连铁', 'MALE', '1997-01-29', '呼和浩特', '团本指挥，开荒不骂人', 'raid cabin'],
  ['米粒', 'FEMALE', '2003-06-11', '南通', '声音小小的，胆子大大的', 'canyon hide draw'],
  ['易安', 'FEMALE', '1997-12-20', '绍兴', '读书、煮茶，也陪你发呆', 'study listen'],
  ['方块七', 'MALE', '2002-06-24', '福州', '机关爱好者，造过会自己种菜的小镇', 'blocks gomoku'],
  ['乔麦', 'FEMALE', '2001-02-27', '大连', '一开麦全队都精神了', 'squad sing'],
  ['陈皮糖', 'MALE', '2000-08-21', '江门', '粤语歌点唱机，煲汤也略懂', 'sing language'],
  ['初七', 'FEMALE', '2002-10-04', '重庆', '上分靠实力，聊天靠八卦', 'canyon talk'],
  ['霍然', 'MALE', '1999-03-31', '深圳', '程序员，凌晨两点仍在线', 'towers blocks'],
  ['雪梨', 'FEMALE', '2000-11-25', '哈尔滨', '冰城来的，心是热的', 'racing film'],
]

export interface Resident {
  readonly mobile: string
  readonly skillIds: readonly string[]
}

const mobileOf = (at: number) => `138000000${String(at + 1).padStart(2, '0')}`

/** Who lives here from the start. They sign in by SMS like anybody else: 13800000001, 13800000002, and so on. */
export const people: readonly Partial<Account>[] = rows.map(
  ([nickname, gender, birthDate, city, introduction], at) => ({
    nickname,
    gender,
    birthDate,
    city,
    introduction,
    avatar: `/media/faces/${at + 1}.webp`,
    photos: [1, 2].map((take) => `/media/portraits/${at + 1}-${take}.webp`),
    mobile: mobileOf(at),
    roles: ['PLAYER', 'COMPANION'],
    ...(at < 2 && linksOf(at + 1)),
    newUser: false,
    needCompleteProfile: false,
  }),
)

export const residents: readonly Resident[] = rows.map((row, at) => ({
  mobile: mobileOf(at),
  skillIds: row[5].split(' '),
}))

export const residentIds = (accounts: Accounts): readonly string[] =>
  residents.flatMap(({ mobile }) => accounts.findBy('mobile', mobile)?.userId ?? [])

const residentMobiles: ReadonlySet<string | undefined> = new Set(residents.map(({ mobile }) => mobile))

export const isResident = (mobile: string | undefined): boolean => residentMobiles.has(mobile)

/** The first two have accounts with the other platforms as well. */
function linksOf(number: number): Partial<Account> {
  return { wechatUnionId: `wechat-${number}`, qqOpenId: `qq-${number}`, douyinOpenId: `douyin-${number}` }
}
