import { beforeEach, expect, test, vi } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { toasts } from '../../lib_base/testing/toasts'
import type {
  ChatMediaSheetItem,
  ChatMediaSheetPage,
  ChatMediaSheetRepository,
} from '../../service/media/picker/chat_media_sheet_repository'
import { MediaSheetLogic } from './media_sheet_logic'

const photo = (assetId: string): ChatMediaSheetItem => ({
  assetId,
  assetType: 'image',
  isGif: false,
  thumbnailProvider: { kind: 'file', path: '/t' },
  loadPickedImage: async () =>
    assetId === 'lost' ? undefined : { path: `/${assetId}`, mimeType: 'image/jpeg', type: 'image' },
})
const page = (ids: string, hasMore = false): ChatMediaSheetPage => ({
  title: ' ',
  items: ids.split(' ').filter(Boolean).map(photo),
  hasMore,
})

beforeEach(() => {
  void appNavigator.replaceAll('/page')
})

async function openSheet(parts: Partial<ChatMediaSheetRepository>, maxAssets = 3) {
  const repository: ChatMediaSheetRepository = {
    assetType: 'image',
    loadPage: async () => page('a b c d'),
    loadLibraryAccessState: async () => 'full',
    presentLimitedAccessPicker: async () => [],
    ...parts,
  }
  const { route, result } = appNavigator.show({
    kind: 'sheet',
    args: { repository, maxAssets, confirmLabel: '完成' },
  })
  const logic = route!.own(new MediaSheetLogic(route!))
  logic.open()
  await vi.waitFor(() => expect(logic.media.isLoading).toBe(false))
  const item = (id: string) => logic.media.items.find(({ assetId }) => assetId === id)!
  const toggle = (...ids: readonly string[]) => {
    for (const id of ids) logic.toggle(item(id))
  }
  return { logic, result, toggle }
}
const selected = ({ selected }: MediaSheetLogic) => selected.map(({ assetId }) => assetId).join(' ')

test('what was selected comes in that order, without what the library lost, and the sheet closes once', async () => {
  const { logic, result, toggle } = await openSheet({ loadPage: async () => page('a b lost d') })
  toggle('d', 'a', 'lost', 'b')
  expect(selected(logic)).toBe('d a lost')
  expect(toasts.at(-1)).toBe('最多选择3张图片')
  toggle('a')
  toggle('b')
  void logic.confirm()
  void logic.confirm()
  // After the confirmation, a tap no longer counts.
  toggle('d')
  expect(await result).toMatchObject([{ path: '/d' }, { path: '/b' }])
  expect(toasts.at(-1)).toBe('图片加载失败，请稍后重试')
  expect(appNavigator.routes).toHaveLength(1)
})

test('a page that comes after the list was loaded anew is dropped', async () => {
  let give = (_: ChatMediaSheetPage) => {}
  const loadPage = vi.fn<ChatMediaSheetRepository['loadPage']>(async () => page('a b', true))
  const { logic } = await openSheet({ loadPage })
  loadPage.mockReturnValueOnce(
    new Promise((done) => {
      give = done
    }),
  )
  const late = logic.media.loadMore()
  await logic.reload()
  give(page('old'))
  await late
  expect(logic.media.items.map(({ assetId }) => assetId)).toEqual(['a', 'b'])
  loadPage.mockRejectedValueOnce(new Error('busy'))
  await logic.media.loadMore()
  loadPage.mockResolvedValueOnce(page('c'))
  await logic.media.loadMore()
  expect(loadPage.mock.calls.map(([at]) => at)).toEqual([0, 1, 0, 1, 1])
  expect(logic.media.items).toHaveLength(3)
})

test('where the app sees nothing yet the system asks at once; what the user adds is selected', async () => {
  let chosen = ''
  const choices = ['b a', 'd b']
  const { logic, toggle } = await openSheet({
    loadPage: async () => page(chosen),
    loadLibraryAccessState: async () => 'limited',
    presentLimitedAccessPicker: async () => {
      const next = choices.shift()
      if (next === undefined) throw new Error('no system')
      const ids = next.split(' ')
      chosen = [...new Set([...ids, ...chosen.split(' ')])].join(' ')
      return ids
    },
  })
  await vi.waitFor(() => expect(selected(logic)).toBe('b a'))
  // What is chosen again in the system's dialog is selected again.
  toggle('b')
  await logic.addMore()
  expect(selected(logic)).toBe('a d b')
  await logic.addMore()
  expect(toasts.at(-1)).toBe('无法打开系统相册管理，请稍后重试')
  expect([selected(logic), logic.isAddingMore]).toEqual(['a d b', false])
})

test('who adds more than they may select is told', async () => {
  const { logic, toggle } = await openSheet({ presentLimitedAccessPicker: async () => ['c', 'd'] })
  toggle('a', 'b')
  await logic.addMore()
  expect([selected(logic), toasts]).toEqual(['a b c', ['最多选择3张图片']])
})

test('who may select one and chooses another has that one', async () => {
  const { logic, toggle } = await openSheet({ presentLimitedAccessPicker: async () => ['c'] }, 1)
  toggle('a')
  await logic.addMore()
  expect(selected(logic)).toBe('c')
})

test('a list that does not load says so, and can be tried again', async () => {
  const loadPage = vi.fn(async () => page('a')).mockRejectedValueOnce(new Error('busy'))
  const { logic } = await openSheet({ loadPage })
  await vi.waitFor(() => expect(logic.loadError).toBe('图片加载失败，请稍后重试'))
  await logic.reload()
  expect([logic.loadError, logic.media.items.length, logic.title]).toEqual(['', 1, '最近项目'])
})
