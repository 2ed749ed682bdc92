interface Question {
  readonly title: string
  readonly type: 'SINGLE' | 'MULTIPLE'
  readonly hint: string
  readonly options: readonly string[]
  /** By their places among the options. */
  readonly right: readonly number[]
}

/** What companions must know before they meet their first customer. */
export const quizQuestions: readonly Question[] = [
  {
    title: '老板下单后，你应该怎么做？',
    type: 'SINGLE',
    hint: '接单之后，时间就是老板的了',
    options: ['先忙自己的事，晚点再说', '尽快联系老板，按约定时间开始服务', '让老板先转账到自己的微信'],
    right: [1],
  },
  {
    title: '以下哪些行为是平台禁止的？',
    type: 'MULTIPLE',
    hint: '有两个正确答案',
    options: ['引导用户私下交易', '服务前确认对方的需求', '发布低俗、违法内容', '礼貌地结束一次服务'],
    right: [0, 2],
  },
  {
    title: '服务途中突然有急事，怎么处理最合适？',
    type: 'SINGLE',
    hint: '',
    options: ['直接下线', '让朋友顶替自己的账号继续', '向老板说明情况，协商改期或退款'],
    right: [2],
  },
  {
    title: '怎样的资料更容易通过审核？',
    type: 'MULTIPLE',
    hint: '有两个正确答案',
    options: ['本人清晰的头像', '网上找来的明星照片', '真实的技能介绍', '在介绍里留下联系方式'],
    right: [0, 2],
  },
  {
    title: '遇到不尊重你的用户，你可以：',
    type: 'SINGLE',
    hint: '平台会保护每一位陪玩师',
    options: ['和对方对骂', '结束服务，并向平台举报', '公开对方的个人信息'],
    right: [1],
  },
]
