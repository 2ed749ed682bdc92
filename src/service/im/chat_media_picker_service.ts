/*
 * Wraps the app's media picker for chats. It asks for pictures or a photo with chat settings, cuts
 * each result down to its path and type, and logs how the call ended. Picking nothing is a normal
 * result, while a failure is logged and passed on to the caller.
 */
import { logger } from '../../lib_base/log/x_log'
import type { Route } from '../../lib_base/routers/route'
import type { AppMediaPickerService } from '../media/picker/app_media_picker_service'
import { DefaultAppMediaPickerService } from '../media/picker/default_app_media_picker_service'
import { showChatMediaSheet } from '../media/picker/media_sheet'
import type { WechatPickedImage } from '../media/picker/picked_media'

export type ChatPickedMediaType = 'image' | 'gif'

/** A picture to send, as the picker gave it. */
export interface ChatPickedMedia {
  readonly path: string
  readonly mediaType: ChatPickedMediaType
}

/** Gets the pictures that people send in chats. The result is empty when they pick nothing. */
export interface ChatMediaPickerService {
  pickImages(page: Route | undefined): Promise<readonly ChatPickedMedia[]>
  captureImage(page: Route | undefined): Promise<ChatPickedMedia | undefined>
}

const mostPictures = 9

export class WechatChatMediaPickerService implements ChatMediaPickerService {
  /**
   * Only these two methods are needed, so a plain object with both of them can take the picker's
   * place.
   */
  readonly #picker: Pick<AppMediaPickerService, 'pickImages' | 'captureImage'>

  constructor(
    picker: Pick<AppMediaPickerService, 'pickImages' | 'captureImage'> = new DefaultAppMediaPickerService({
      bottomSheetPicker: showChatMediaSheet,
    }),
  ) {
    this.#picker = picker
  }

  async pickImages(page: Route | undefined): Promise<readonly ChatPickedMedia[]> {
    try {
      const options = { page, scene: 'chatImage', maxAssets: mostPictures, confirmLabel: '发送' } as const
      const picked = (await this.#picker.pickImages(options)).map(toPickedMedia)
      logger.info(`聊天媒体选择完成: pickedCount=${picked.length}`)
      return picked
    } catch (error) {
      logger.error('聊天媒体选择失败', { error })
      // Rethrown so that the caller can tell a failure from an empty choice.
      throw error
    }
  }

  async captureImage(page: Route | undefined): Promise<ChatPickedMedia | undefined> {
    try {
      const photo = await this.#picker.captureImage({ page, scene: 'chatCamera' })
      // No photo is an ordinary end, so it is logged as info and does not reach the catch below.
      if (!photo) {
        logger.info('聊天相机拍摄结束: 未选择图片')
        return undefined
      }
      const taken = toPickedMedia(photo)
      logger.info(`聊天相机拍摄成功: path=${taken.path} mediaType=${taken.mediaType}`)
      return taken
    } catch (error) {
      logger.error('聊天相机拍摄失败', { error })
      throw error
    }
  }
}

/**
 * Drops the other fields, such as mimeType. The compiler accepts `type` as the mediaType only
 * while it can be nothing but 'image' or 'gif'.
 */
const toPickedMedia = ({ path, type }: WechatPickedImage): ChatPickedMedia => ({ path, mediaType: type })
