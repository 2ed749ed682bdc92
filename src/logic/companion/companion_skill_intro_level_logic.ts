/*
 * Edits how a companion describes a skill, starting from the content in the route's arguments. The
 * level, screenshot, text and voice are held separately until saveLocal checks them, uploads new
 * media and closes the route with one new content. Closing hands that content to the page that
 * opened this one; the skill itself isn't submitted here. Picking and saving each run through
 * their own UserAction, and after each wait the code checks that the page is still there.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { TextController } from '../../lib_base/controller/text_controller'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import { countCharacters } from '../../lib_base/util/characters'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { ProfileEditableImage } from '../../model/auth/profile_editable_image'
import { ProfileVoiceDraft } from '../../model/auth/profile_voice_draft'
import type { CompanionSkillContentDraft } from '../../model/companion/companion_skill_content_draft'
import type { CompanionSkillIntroLevelArgs } from '../../model/companion/companion_skill_route_args'
import { nextMicros } from '../../platform/clock/clock'
import { UserSelectedImageCropper } from '../../service/media/crop/user_selected_image_cropper'
import { AppMediaPickerService } from '../../service/media/picker/app_media_picker_service'
import { imageMimeType } from '../../service/media/picker/media_mime_type'
import { AppUploadService } from '../../service/upload/app_upload_service'
import { uploadedUrlOf } from '../../service/upload/uploaded_url'
import { VoiceIntroduction, type VoiceIntroductionParts } from '../common/voice/voice_introduction'

/**
 * Both limits count characters as a reader sees them, after trimming, and both are themselves
 * allowed: 30 and 250 pass, 29 and 251 don't.
 */
const SHORTEST_DESCRIPTION = 30
export const LONGEST_DESCRIPTION = 250

/**
 * What the page needs from the device and the network, narrowed to the methods it calls so that a
 * test can pass plain objects.
 */
export interface CompanionSkillIntroLevelParts extends VoiceIntroductionParts {
  readonly picker?: Pick<AppMediaPickerService, 'pickSingleImage'>
  readonly cropper?: Pick<UserSelectedImageCropper, 'cropSelectedImage'>
  readonly uploads?: Pick<AppUploadService, 'uploadLocalFile'>
}

/** How a companion describes a skill: a level with proof, a text and a voice. Only the skill's own page saves it. */
export class CompanionSkillIntroLevelLogic extends BaseLogic {
  readonly descriptionController: TextController
  readonly voice: VoiceIntroduction
  @reactive accessor levelScreenshot: ProfileEditableImage | undefined
  /** The level that was chosen before need not be among the options any more. */
  @reactive accessor selectedSkillLevelId: string
  readonly #picking = new UserAction(this, { fallback: '选择等级截图失败', afterClose: 'keepQuiet' })
  readonly #saving = new UserAction(this, { fallback: '保存失败，请重试', afterClose: 'keepQuiet' })
  readonly #parts: Required<Omit<CompanionSkillIntroLevelParts, keyof VoiceIntroductionParts>>

  constructor(
    readonly args: CompanionSkillIntroLevelArgs,
    private readonly route: Route,
    {
      picker = registry.find(AppMediaPickerService),
      cropper = UserSelectedImageCropper.instance,
      uploads = new AppUploadService(),
      ...voiceParts
    }: CompanionSkillIntroLevelParts = {},
    options: BaseLogicOptions = {},
  ) {
    // Everything to show comes with the arguments, so there is nothing to wait for.
    super({ viewState: 'idle', ...options })
    const { description, skillLevelId, levelScreenshotUrls, voiceIntroUrl, voiceDurationSeconds } =
      args.content
    // One screenshot is kept. Any further ones in older content are left out when it is saved
    // again.
    const [screenshot] = levelScreenshotUrls
    this.#parts = { picker, cropper, uploads }
    this.descriptionController = new TextController(description)
    this.selectedSkillLevelId = skillLevelId
    this.levelScreenshot = screenshot ? ProfileEditableImage.remote(screenshot) : undefined
    this.voice = this.own(new VoiceIntroduction(voiceParts))
    if (voiceIntroUrl) {
      // Content stores seconds and the draft takes milliseconds: 8 becomes 8,000. Marked as
      // remote, the voice isn't uploaded again if it stays as it is.
      this.voice.draft = ProfileVoiceDraft.remote(voiceIntroUrl, { durationMs: voiceDurationSeconds * 1000 })
    }
  }

  /** The uploads are running. */
  get isSaving(): boolean {
    return this.#saving.isRunning
  }

  selectSkillLevel = (id: string): void => {
    this.selectedSkillLevelId = id
  }

  /** The new screenshot takes the place of the one before. */
  pickLevelScreenshot = async (): Promise<void> => {
    const { route } = this
    const { picker, cropper } = this.#parts
    const about = `traceId=companion_level_screenshot_${nextMicros()}`
    await this.#picking.runWith({ log: `陪玩技能介绍选择等级截图失败: ${about}` }, async () => {
      logger.info(`陪玩技能介绍选择等级截图开始: ${about}`)
      const scene = 'companionSkillScreenshot'
      const picked = await picker.pickSingleImage({
        page: route,
        scene,
        confirmLabel: '完成',
        imageQuality: 92,
      })
      // Nothing was chosen, or the page was left while the picker was open; the cropper must not
      // open then.
      if (!picked?.path.trim() || !this.isAlive) return
      const cropped = await cropper.cropSelectedImage(route, picked.path, 'companionSkillLevelScreenshot')
      const path = cropped?.sourcePath.trim()
      // Backing out of the cropper gives no path, and the screenshot from before stays.
      if (path && this.isAlive) {
        // No MIME type is known for the cropped file, so it is taken from the path: '/cropped.png'
        // gives 'image/png'.
        this.levelScreenshot = ProfileEditableImage.local(path, imageMimeType('', path))
      }
    })
  }

  removeLevelScreenshot = (): void => {
    // Saving is refused until another screenshot has been picked.
    this.levelScreenshot = undefined
  }

  /** Uploads what is new, and hands the whole to the skill's page. */
  saveLocal = async (): Promise<void> => {
    // A second tap during the uploads would send the same files again.
    if (this.isSaving) return
    const fault = this.#fault
    if (fault) {
      logger.warning(`陪玩技能介绍保存已拦截: message=${fault}`)
      AppToast.show(fault)
      return
    }
    const about = `traceId=companion_skill_intro_save_${nextMicros()}`
    await this.#saving.runWith({ log: `陪玩技能介绍保存失败: ${about}` }, async () => {
      logger.info(`陪玩技能介绍保存开始: ${about}`)
      const content = await this.#upload()
      // Without this check, a page that was left during the last upload would still hand over its
      // content and show a toast.
      if (!content || !this.isAlive) return
      logger.info(`陪玩技能介绍本地保存成功: ${about}`)
      // The content becomes the result of the openPage call that opened this page, which puts it
      // into the skill.
      this.route.close(content)
      AppToast.show('已更新，返回后点击保存生效')
    })
  }

  /** What the companion has to mend first, or ''. */
  get #fault(): string {
    // Trimmed here as in the upload, so what is counted is what is saved. An emoji made of several
    // code points counts once.
    const length = countCharacters(this.descriptionController.text.trim())
    const { draft } = this.voice
    // One fault is told at a time: level, screenshot, text, voice. With everything missing, the
    // level is asked for first.
    if (this.selectedSkillLevelId === '') return '请选择技能等级'
    if (!this.levelScreenshot) return '请上传等级截图'
    if (length === 0) return '请填写技能介绍'
    if (length < SHORTEST_DESCRIPTION) return `技能介绍不少于${SHORTEST_DESCRIPTION}字`
    if (length > LONGEST_DESCRIPTION) return `技能介绍最多${LONGEST_DESCRIPTION}字`
    if (!draft) return '请录制语音介绍'
    // durationSeconds is in whole seconds, so a recording of 6.9 seconds counts as 6 and is
    // refused, while one of 15.9 counts as 15 and passes the limit below.
    if (draft.durationSeconds < 7) return '录音时间太短，至少录制7秒'
    return draft.durationSeconds > 15 ? '录音时间过长，最多录制15秒' : ''
  }

  /** Nothing when the page goes meanwhile. */
  async #upload(): Promise<CompanionSkillContentDraft | undefined> {
    // The values are read before the first upload, so a change made while it runs doesn't get
    // mixed into the content being saved.
    const { args, levelScreenshot, selectedSkillLevelId: skillLevelId } = this
    const { draft } = this.voice
    // The check before saving has ruled this out already; here it narrows the types for the calls
    // below.
    if (!levelScreenshot || !draft) return undefined
    const description = this.descriptionController.text.trim()
    // Finds nothing when the level chosen earlier is no longer offered. The name is then passed as
    // undefined, and copyWith keeps the one the content had.
    const level = args.skillLevelOptions.find(({ id }) => id === skillLevelId)
    // The uploads run one after the other. If this one fails, the voice isn't sent, and the
    // recording stays for the next try.
    const screenshotUrl = await this.#urlOf(levelScreenshot, 'skillLevelScreenshot', 'level_screenshot_0')
    // Whoever has left by now is spared the upload of the voice.
    if (!this.isAlive) return undefined
    return args.content.copyWith({
      description,
      levelScreenshotUrls: [screenshotUrl],
      skillLevelId,
      skillLevelName: level?.name,
      voiceDurationSeconds: draft.durationSeconds,
      voiceIntroUrl: await this.#urlOf(draft, 'voiceSignature', 'voice_intro'),
    })
  }

  #urlOf(
    media: ProfileEditableImage | ProfileVoiceDraft,
    scene: 'skillLevelScreenshot' | 'voiceSignature',
    trace: string,
  ): Promise<string> {
    // For skill 7 this gives '7_level_screenshot_0' or '7_voice_intro', so the two uploads of a
    // save can be told apart.
    const traceId = `${this.args.companionSkillId.trim()}_${trace}`
    // Media that already have a remote address keep it without an upload; local ones are uploaded
    // and give their new address.
    return uploadedUrlOf(media, scene, traceId, this.#parts.uploads)
  }
}
