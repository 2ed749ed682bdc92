import { render } from 'preact'
import { AppEmojiTextEditingController } from '../../src/logic/common/app_emoji_text_editing_controller'
import { findAppEmojiByToken } from '../../src/model/common/app_emoji'
import { AppEmojiTextField } from '../../src/page/common/emoji/app_emoji_text_field'

const controller = new AppEmojiTextEditingController()

export const show = () =>
  render(<AppEmojiTextField controller={controller} lines={[1, 4]} maxLength={20} />, document.body)
export const text = () => controller.text
export const cursor = () => controller.selection[1]
export const shown = () => document.querySelector('textarea')?.value
export const send = () => {
  controller.value = { text: '', start: 0, end: 0 }
}
export const tap = (token: string) => controller.insertEmoji(findAppEmojiByToken(token)!)
export const tapDelete = () => controller.deleteBeforeSelection()
