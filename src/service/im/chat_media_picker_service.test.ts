/*
 * Runs the chat media picker over a hand-made picker that returns fixed pictures and records the
 * options it gets.
 */
import { expect, test } from 'vitest'
import type { WechatPickedImage } from '../media/picker/picked_media'
import { WechatChatMediaPickerService } from './chat_media_picker_service'

test('pictures come in the order in which they were picked, each as what it is', async () => {
  // The path holds the index, so a changed order would show in the result.
  const picked: WechatPickedImage[] = ['image', 'gif', 'image'].map((type, at) => ({
    path: `/${at}`,
    mimeType: `image/${type}`,
    type: type as WechatPickedImage['type'],
  }))
  const asked: object[] = []
  const picker = new WechatChatMediaPickerService({
    async pickImages(options) {
      asked.push(options)
      return picked
    },
    captureImage: async () => undefined,
  })
  expect(await picker.pickImages(undefined)).toEqual([
    { path: '/0', mediaType: 'image' },
    { path: '/1', mediaType: 'gif' },
    { path: '/2', mediaType: 'image' },
  ])
  // toMatchObject ignores keys that aren't listed, so `page` and `scene` may change without
  // failing here.
  expect(asked).toMatchObject([{ maxAssets: 9, confirmLabel: '发送' }])
  expect(await picker.captureImage(undefined)).toBeUndefined()
})
