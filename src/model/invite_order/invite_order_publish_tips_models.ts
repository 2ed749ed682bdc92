import { by, jsonRecord, text } from '../../lib_base/util/json_record'
import { readTextList } from '../../lib_base/util/record_reader'

const usualItems = [
  '发布成功后会先冻结对应钻石，15 分钟内未选人会自动退回。',
  '当天禁发和取消次数都按自然日重置，单日最多可取消 3 次。',
  '如果抢单人数少于 5 人，且等待超过 7 分钟后取消，本次不会计入取消次数。',
]

/** What to know before publishing. What the back end leaves out, the app says in its own words. */
export class InviteOrderPublishTips extends jsonRecord({
  title: text().or('发布邀约小提示'),
  description: text().or('发单前先确认好需求和预算，能减少来回修改。'),
  confirmText: text().or('我知道了'),
  items: by((value): readonly string[] => {
    const items = readTextList(value)
    return items.length > 0 ? items : usualItems
  }),
}) {}
