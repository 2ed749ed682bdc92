import { Lifetime } from '../../../lib_base/controller/lifetime'
import { reactive } from '../../../lib_base/controller/reactive'
import { UserAction } from '../../../lib_base/controller/user_action'
import { logger } from '../../../lib_base/log/x_log'
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { nextMicros } from '../../../platform/clock/clock'
import { AppDynamicPublishMediaHelper } from './app_dynamic_publish_media_helper'
import type { SelectedDynamicImage, SelectedDynamicVideo } from './selected_dynamic_media'

const maxImages = 9
const notBoth = '图片和视频不能同时发布'

interface Post {
  readonly isPublishing: boolean
}

/** What a post shows besides its words: pictures in the order that the user gave them, or one video. */
export class DynamicPublishMedia extends Lifetime {
  @reactive accessor selectedImages: readonly SelectedDynamicImage[] = []
  @reactive accessor selectedVideo: SelectedDynamicVideo | undefined
  readonly picking = new UserAction(this, { afterClose: 'keepQuiet' })
  readonly #post: Post
  readonly #helper: AppDynamicPublishMediaHelper

  constructor(post: Post, helper = new AppDynamicPublishMediaHelper()) {
    super()
    this.#post = post
    this.#helper = helper
  }

  override close(): void {
    super.close()
    void this.#release()
  }

  get isEmpty(): boolean {
    return this.selectedImages.length === 0 && !this.selectedVideo
  }

  get paths(): readonly string[] {
    return [...this.selectedImages, this.selectedVideo].flatMap((file) => file?.localPath ?? [])
  }

  get canPickImages(): boolean {
    return !this.selectedVideo && this.selectedImages.length < maxImages
  }

  get canReorder(): boolean {
    return this.selectedImages.length > 1 && !this.picking.isRunning && !this.#post.isPublishing
  }

  readonly pickImages = async (page: Route): Promise<void> => {
    if (this.selectedVideo) AppToast.show(notBoth)
    if (!this.canPickImages) return
    await this.#pick('选图', '选择图片失败', async () => {
      const picked = await this.#helper.pickImages(page, maxImages - this.selectedImages.length)
      if (this.isAlive) this.#append(picked)
    })
  }

  readonly pickVideo = async (page: Route): Promise<void> => {
    if (this.selectedImages.length > 0) AppToast.show(notBoth)
    if (!this.isEmpty) return
    await this.#pick('选视频', '选择视频失败', async () => {
      this.selectedVideo = await this.#helper.pickVideo(page)
      if (!this.isAlive) await this.#release()
    })
  }

  reorderImage(from: number, to: number): void {
    const images = this.selectedImages
    const moved = images[from]
    if (this.canReorder && moved && images[to]) {
      this.selectedImages = images.toSpliced(from, 1).toSpliced(to, 0, moved)
    }
  }

  removeImageAt(index: number): void {
    if (!this.#post.isPublishing) this.selectedImages = this.selectedImages.filter((_, at) => at !== index)
  }

  async removeVideo(): Promise<void> {
    if (!this.#post.isPublishing) await this.#release()
  }

  async upload() {
    const images = await this.#helper.uploadImages(this.selectedImages)
    const video = this.selectedVideo && (await this.#helper.uploadVideo(this.selectedVideo))
    return { images, video }
  }

  async #release(): Promise<void> {
    const video = this.selectedVideo
    this.selectedVideo = undefined
    if (video) await this.#helper.disposeSelectedVideo(video)
  }

  /** However often the same picture is picked, it is added once. */
  #append(picked: readonly SelectedDynamicImage[]): void {
    const byPath = new Map([...this.selectedImages, ...picked].map((image) => [image.localPath, image]))
    byPath.delete('')
    this.selectedImages = [...byPath.values()].slice(0, maxImages)
  }

  async #pick(name: string, fallback: string, run: () => Promise<void>): Promise<void> {
    if (this.#post.isPublishing) return
    const about = `traceId=dynamic_pick_${nextMicros()}`
    await this.picking.runWith({ fallback, log: `动态发布${name}异常: ${about}` }, async () => {
      logger.info(`动态发布${name}开始: ${about}`)
      await run()
      const { length } = this.selectedImages
      logger.info(`动态发布${name}结束: ${about}, totalCount=${length}, hasVideo=${!!this.selectedVideo}`)
    })
  }
}
