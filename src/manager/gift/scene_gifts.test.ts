import { expect, test, vi } from 'vitest'
import { AppToast, ToastGate } from '../../lib_base/widgets/basic/app_toast'
import { messageBar } from '../../lib_base/widgets/basic/message_bar'
import { tellOfLostGift } from './scene_gifts'

test('word of two lost gifts that comes at once can be read, in place of their failure', () => {
  const show = vi.spyOn(AppToast, 'show').mockImplementation(new ToastGate().show)
  AppToast.show('请求超时，请稍后重试')
  for (let gift = 0; gift < 2; gift++) tellOfLostGift({ refreshCurrentUserFromServer: async () => true })
  expect(messageBar.shown?.message).toBe('刚才的礼物已送出')
  messageBar.closeAll()
  show.mockRestore()
})
