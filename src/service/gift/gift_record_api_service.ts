/*
 * Loads one page of gift records, sent or received. The tab picks the path and the failure text,
 * while the body has the same form for both. The caller counts the pages; the service remembers
 * none.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { GiftRecordPageResp } from '../../model/gift/gift_record_models'
import type { GiftRecordTab } from '../../model/gift/gift_record_route_args'

export interface GiftRecordPageReq {
  readonly page: number
  /** Only gifts given there. */
  readonly sourceScene?: string
  readonly giftScene?: string
}

/**
 * Keyed by tab, so a new GiftRecordTab needs a path here and a look at the failure text below,
 * which treats whatever isn't 'sent' as received.
 */
const paths = { sent: ApiPaths.gifts.recordsSent, received: ApiPaths.gifts.recordsReceived }

/** What the signed-in user gave and got, the newest first. It fails with a text for the user. */
export class GiftRecordApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  fetchPage(
    tab: GiftRecordTab,
    { page, sourceScene, giftScene }: GiftRecordPageReq,
  ): Promise<GiftRecordPageResp> {
    return answerOf(this.api, {
      method: 'post',
      name: '礼物记录加载',
      about: `tab=${tab} page=${page} sourceScene=${sourceScene ?? ''} giftScene=${giftScene ?? ''}`,
      path: paths[tab],
      data: { page, pageSize: 20, sourceScene, giftScene },
      // Called through the class, so `fromJson` has it as `this` and gets the data alone.
      parser: (data) => GiftRecordPageResp.fromJson(data),
      describe: ({ list, total }) => `count=${list.length} total=${total}`,
      level: 'error',
      fallback: tab === 'sent' ? '送礼记录加载失败' : '收礼记录加载失败',
    })
  }
}
