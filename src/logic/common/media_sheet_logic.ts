import { BaseLogic } from '../../lib_base/controller/base_logic'
import { type LoadedPage, PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { logLine, stopwatch } from '../../lib_base/log/log_line'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type {
  ChatMediaLibraryAccessState,
  ChatMediaSheetItem,
} from '../../service/media/picker/chat_media_sheet_repository'
import type { MediaSheetArgs } from '../../service/media/picker/media_sheet'
import type { WechatPickedImage, WechatPickedVideo } from '../../service/media/picker/picked_media'
import { CommonPreviewImageItem } from '../../service/media/preview/common_preview_image_item'
import { openCommonImagePreview } from '../../service/media/preview/open_common_image_preview'
import { openCommonVideoPlayer } from '../../service/media/preview/open_common_video_player'

const pageSize = 48

/** The sheet on which the user selects photos or videos of the library. */
export class MediaSheetLogic extends BaseLogic {
  @reactive accessor title = '最近项目'
  @reactive accessor access: ChatMediaLibraryAccessState = 'deniedOrUnknown'
  /** Why there is nothing to select from; '' when nothing failed. */
  @reactive accessor loadError = ''
  /** In the order in which they were selected. */
  @reactive accessor selected: readonly ChatMediaSheetItem[] = []
  /** The system asks what the app may see. */
  @reactive accessor isAddingMore = false
  @reactive accessor isConfirming = false
  readonly media = new PagedList<ChatMediaSheetItem>(this, (page = 0) => this.#loadPage(page), {
    name: '媒体选择器',
    onFail: ({ at, error }) =>
      logger.warning(`媒体选择器${at === 'more' ? '分页' : '首屏'}加载失败: error=${error}`),
  })
  readonly args: MediaSheetArgs
  readonly #route: Route

  constructor(route: Route) {
    super({ viewState: 'idle' })
    this.#route = route
    this.args = route.args as MediaSheetArgs
  }

  get isVideo(): boolean {
    return this.args.repository.assetType === 'video'
  }

  /** Where the app sees nothing yet, the user is asked at once what it may see. */
  protected override async onInit(): Promise<void> {
    await this.reload()
    if (this.canAddMore && this.loadError === '' && this.media.items.length === 0) await this.addMore()
  }

  readonly reload = async (options: { readonly keepSelection?: boolean } = {}): Promise<void> => {
    this.loadError = ''
    const [outcome, access] = await Promise.all([this.media.reload(), this.#readAccess()])
    if (outcome === 'stale') return
    if (outcome === 'fail') {
      this.loadError = this.#loadFailure
      return
    }
    this.access = access
    const fresh = new Map(this.media.items.map((item) => [item.assetId, item]))
    this.selected = options.keepSelection ? this.selected.map((item) => fresh.get(item.assetId) ?? item) : []
  }

  async #loadPage(page: number): Promise<LoadedPage<ChatMediaSheetItem, number>> {
    const elapsedMs = stopwatch()
    const { title, items, hasMore } = await this.args.repository.loadPage(page, pageSize)
    this.title = title.trim() || '最近项目'
    const what = page === 0 ? '媒体选择器首屏加载完成' : '媒体选择器分页加载完成'
    logger.info(logLine(what, { elapsedMs: elapsedMs(), page, itemCount: items.length, hasMore, pageSize }))
    return { items, next: hasMore ? page + 1 : undefined }
  }

  async #readAccess(): Promise<ChatMediaLibraryAccessState> {
    try {
      return await this.args.repository.loadLibraryAccessState()
    } catch (error) {
      logger.warning(`媒体选择器读取相册访问范围失败: error=${error}`)
      return 'deniedOrUnknown'
    }
  }

  get canAddMore(): boolean {
    return this.access === 'limited'
  }

  /**
   * Lets the user choose what else the app may see. What he chooses he wants, so it is selected while there is room; of
   * one that he may select, the newest choice counts.
   */
  readonly addMore = async (): Promise<void> => {
    if (this.isAddingMore) return
    this.isAddingMore = true
    try {
      const chosen = new Set(await this.args.repository.presentLimitedAccessPicker())
      if (!this.isAlive) return
      await this.reload({ keepSelection: true })
      for (const { assetId } of this.selected) chosen.delete(assetId)
      const added = this.media.items.filter((item) => chosen.has(item.assetId))
      const { maxAssets } = this.args
      const kept = maxAssets === 1 && added.length > 0 ? [] : this.selected
      const wanted = [...kept, ...added]
      this.selected = wanted.slice(0, maxAssets)
      if (wanted.length > maxAssets) this.#tellMost()
    } catch (error) {
      logger.warning(`媒体选择器打开受限相册管理失败: error=${error}`)
      if (this.isAlive) AppToast.show('无法打开系统相册管理，请稍后重试')
    } finally {
      this.isAddingMore = false
    }
  }

  readonly toggle = (item: ChatMediaSheetItem): void => {
    const others = this.selected.filter((other) => other.assetId !== item.assetId)
    const { maxAssets } = this.args
    if (others.length < this.selected.length) this.selected = others
    else if (others.length < maxAssets) this.selected = [...others, item]
    else this.#tellMost()
  }

  #tellMost(): void {
    AppToast.show(`最多选择${this.args.maxAssets}${this.isVideo ? '个视频' : '张图片'}`)
  }

  readonly preview = async (item: ChatMediaSheetItem): Promise<void> => {
    if (this.isVideo) return this.#previewVideo(item)
    const images = this.media.items.flatMap(({ previewImage }) =>
      previewImage?.isValid ? [previewImage] : [],
    )
    const initialIndex = images.findIndex((image) => image.path === item.assetId)
    if (initialIndex < 0) AppToast.show(this.#loadFailure)
    else await openCommonImagePreview(images, { initialIndex })
  }

  async #previewVideo({ assetId, aspectRatio = 1, thumbnailProvider, loadPickedVideo }: ChatMediaSheetItem) {
    const video = await loadPickedVideo?.().catch(() => undefined)
    if (!this.isAlive) return
    if (!video) return AppToast.show(this.#loadFailure)
    await openCommonVideoPlayer({
      sourceType: 'file',
      sourcePath: video.path,
      coverImage: new CommonPreviewImageItem({
        sourceType: 'asset',
        path: assetId,
        assetImageProvider: thumbnailProvider,
      }),
      title: '',
      autoPlay: true,
      aspectRatio,
    })
  }

  /** Closes the sheet with the selected files. One that the library doesn't hand over is left out, and the user told. */
  readonly confirm = async (): Promise<void> => {
    const { selected } = this
    if (this.isConfirming || selected.length === 0) return
    this.isConfirming = true
    const picked: (WechatPickedImage | WechatPickedVideo)[] = []
    for (const item of selected) {
      const load = item.loadPickedImage ?? item.loadPickedVideo
      const file = await load?.().catch((error) => logger.warning(`媒体选择器读取文件失败: error=${error}`))
      if (file) picked.push(file)
    }
    // Who has left the sheet meanwhile sends nothing.
    if (!this.isAlive) return
    if (picked.length < selected.length) AppToast.show(this.#loadFailure)
    if (picked.length > 0) return this.#route.close(picked)
    this.isConfirming = false
  }

  get #loadFailure(): string {
    return `${this.isVideo ? '视频' : '图片'}加载失败，请稍后重试`
  }
}
