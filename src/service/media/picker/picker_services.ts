/*
 * Pairs the picker's service type with a factory that makes a new default picker on each call.
 */
import { AppMediaPickerService } from './app_media_picker_service'
import { DefaultAppMediaPickerService } from './default_app_media_picker_service'

export const mediaPicker = {
  type: AppMediaPickerService,
  create: () => new DefaultAppMediaPickerService(),
}
