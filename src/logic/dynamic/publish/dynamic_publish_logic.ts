import { BaseLogic, type BaseLogicOptions } from '../../../lib_base/controller/base_logic'
import { registry } from '../../../lib_base/controller/registry'
import { TextController } from '../../../lib_base/controller/text_controller'
import { UserAction } from '../../../lib_base/controller/user_action'
import { SentOnce } from '../../../lib_base/net/sent_once'
import type { Route } from '../../../lib_base/routers/route'
import { countCharacters } from '../../../lib_base/util/characters'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../../manager/user/user_manager'
import { DynamicPublishResp } from '../../../model/dynamic/dynamic_publish'
import { AppCompanionSpaceGateway } from '../../../service/companion_space/companion_space_gateway'
import { DynamicPostApiService } from '../../../service/dynamic/dynamic_post_api_service'
import { serverInstant } from '../../../service/system/server_time'
import type { AppDynamicPublishMediaHelper } from './app_dynamic_publish_media_helper'
import { DynamicPublishMedia } from './dynamic_publish_media'
import { DynamicPublishSkills } from './dynamic_publish_skills'

export const maxContentLength = 140
/** Posts and answers tell their time in whole seconds. */
const clockSlackMs = 2_000

export interface DynamicPublishOptions extends BaseLogicOptions {
  readonly userManager?: UserManager
  readonly mediaHelper?: AppDynamicPublishMediaHelper
}

/** Writes one post and brings it out. */
export class DynamicPublishLogic extends BaseLogic {
  readonly contentController = new TextController()
  readonly media: DynamicPublishMedia
  readonly skills: DynamicPublishSkills
  readonly #publishing = new UserAction(this, {
    fallback: '发布动态失败',
    afterClose: 'keepQuiet',
    log: '动态发布异常',
  })
  readonly #route: Pick<Route, 'close'>
  readonly #users: UserManager
  readonly #posts = new DynamicPostApiService(this.api)
  readonly #sending = new SentOnce<DynamicPublishResp | undefined>()

  constructor(route: Pick<Route, 'close'>, options: DynamicPublishOptions = {}) {
    super({ viewState: 'idle', ...options })
    this.#route = route
    this.#users = options.userManager ?? registry.find(UserManager)
    this.media = this.own(new DynamicPublishMedia(this, options.mediaHelper))
    this.skills = new DynamicPublishSkills(this, this.#posts)
  }

  protected override onInit(): void {
    if (this.isCompanionPublisher) void this.skills.ensureLoaded()
  }

  get isPublishing(): boolean {
    return this.#publishing.isRunning
  }

  get isCompanionPublisher(): boolean {
    return this.#users.user.isCompanion
  }

  /** Closes the page with what the back end says of the post. After a failure the draft is still there. */
  readonly publish = async (): Promise<void> => {
    const content = this.contentController.text.trim()
    const refusal = this.#refusalOf(content)
    if (refusal) return AppToast.show(refusal)
    await this.#publishing.run(async () => {
      const since = this.serverNow
      const draft = [content, this.skills.selected?.id, ...this.media.paths]
      const answer = await this.#sending.send(
        draft,
        () => this.#send(content),
        () => this.#findPublished(content, since),
      )
      if (!answer || !this.isAlive) return
      this.#route.close(answer)
      if (answer.reviewMessage) AppToast.show(answer.reviewMessage)
    })
  }

  #refusalOf(content: string): string | undefined {
    // Otherwise the post would go out without what was just picked.
    if (this.media.picking.isRunning) return '图片或视频还在处理，请稍候'
    if (content === '' && this.media.isEmpty) return '请输入动态内容或选择图片/视频'
    return countCharacters(content) > maxContentLength ? `动态正文最多${maxContentLength}字` : undefined
  }

  /** Nothing goes out when the page has closed during the uploads. */
  async #send(content: string): Promise<DynamicPublishResp | undefined> {
    const media = await this.media.upload()
    if (!this.isAlive) return undefined
    return this.#posts.publish({
      content,
      ...media,
      relatedCompanionSkillId: this.skills.selected?.id ?? null,
    })
  }

  /** The post itself, when it came out although no answer told so. */
  async #findPublished(content: string, since: number): Promise<DynamicPublishResp | undefined> {
    const { items } = await new AppCompanionSpaceGateway(this.api).fetchUserDynamics(this.#users.userId)
    const post = items.find(
      ({ excerpt, publishedAt }) => excerpt === content && serverInstant(publishedAt) > since - clockSlackMs,
    )
    return (
      post && new DynamicPublishResp({ postId: post.id, feedVisible: post.feedVisible, reviewMessage: '' })
    )
  }
}
