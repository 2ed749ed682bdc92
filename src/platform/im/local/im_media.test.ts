import { expect, test } from 'vitest'
import { memoryFileStore } from '../../files/file_store'
import { ImMedia } from './im_media'

test('old files make room for new ones, but for those that only this device has', async () => {
  let time = 0
  const files = memoryFileStore(() => time++)
  for (const path of [
    '/im/ann/sent/1.jpg',
    '/im/ann/2.jpg',
    '/im/ann/3.jpg',
    '/im/ann/4.jpg',
    '/im/bo/1.jpg',
  ])
    await files.write(path, '12345')
  const media = new ImMedia(files, '', () => 'ann')
  await media.makeRoom(new Set(['/im/ann/sent/1.jpg']), 12)
  const left = (await files.list('/im')).map(({ path }) => path)
  expect(left).toEqual(['/im/ann/3.jpg', '/im/ann/4.jpg', '/im/ann/sent/1.jpg', '/im/bo/1.jpg'])
})
