import { expect, test, vi } from 'vitest'
import { settle } from '../../lib_base/testing/fake_clock'
import { GiftRecordPageResp } from '../../model/gift/gift_record_models'
import type { GiftRecordApiService } from '../../service/gift/gift_record_api_service'
import { GiftRecordLogic } from './gift_record_logic'

test('each list is loaded when it is first looked at, page by page, from the places that were asked for', async () => {
  const fetchPage = vi.fn<GiftRecordApiService['fetchPage']>(async (tab, { page }) =>
    GiftRecordPageResp.fromJson({ list: [{ id: `${tab}${page}` }, { id: 'moved on' }], page, total: 22 }),
  )
  const logic = new GiftRecordLogic(
    { initialTab: 'RECEIVED', sourceScene: ' chat ', giftScene: '' },
    { fetchPage },
  )
  logic.open()
  await settle()
  const { received } = logic.tabs.lists
  expect([await received.loadMore(), await received.loadMore()]).toEqual(['noMore', 'noMore'])
  for (const tab of ['sent', 'received', 'sent'] as const) void logic.tabs.select(tab)
  await settle()
  const about = { sourceScene: 'CHAT', giftScene: undefined }
  expect(fetchPage.mock.calls).toEqual([
    ['received', { page: 1, ...about }],
    ['received', { page: 2, ...about }],
    ['sent', { page: 1, ...about }],
  ])
  expect(received.items.map(({ id }) => id)).toEqual(['received1', 'moved on', 'received2'])
  logic.close()
})
