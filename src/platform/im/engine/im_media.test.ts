import { expect, test } from 'vitest'
import { FakeClock } from '../../../lib_base/testing/fake_clock'
import { FakeHttp } from '../../../lib_base/testing/fake_http'
import { memoryFileStore } from '../../files/file_store'
import { HttpError } from '../../http/http_engine'
import type { ImMessage } from '../im_message'
import { LocalTransport } from '../local/local_transport'
import { ImKinds } from './im_kinds'
import { ImMedia } from './im_media'
import { ImSender } from './im_sender'
import type { ImStore } from './im_store'
import type { ImTransportOwner } from './im_transport'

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
  const media = new ImMedia(files, () => 'ann')
  await media.makeRoom(new Set(['/im/ann/sent/1.jpg']), 12)
  const left = (await files.list('/im')).map(({ path }) => path)
  expect(left).toEqual(['/im/ann/3.jpg', '/im/ann/4.jpg', '/im/ann/sent/1.jpg', '/im/bo/1.jpg'])
})

test('a picture whose upload gets no answer is uploaded again, and sent once', async () => {
  const files = memoryFileStore()
  await files.write('/im/ann/1.jpg', 'picture')
  const http = new FakeHttp().on('POST /media/im', ({ request }) => {
    // An upload without a limit would wait for ever.
    if (http.requests.length === 1 && request.timeoutMs) throw new HttpError('receiveTimeout')
    return { path: '/media/im/1.jpg' }
  })
  const options = { naviServer: '', fileServer: '', http }
  const transport = new LocalTransport('t', {} as ImTransportOwner, options)
  const asked: string[] = []
  transport.reach = async () => asked.push('reach') > 0
  transport.send = async () => ({ code: asked.push('send') && 0 })
  const store = {
    deviceId: 'd',
    saveUnsent: async (message: ImMessage) => ({ message }),
    async update() {},
    async noteLack() {},
  }
  const sender = new ImSender(new ImKinds(), new ImMedia(files, () => 'ann'), new FakeClock())
  const picture = {
    conversationType: 'private',
    targetId: 'bo',
    messageType: 'image',
    local: '/im/ann/1.jpg',
  }
  const codes: unknown[] = []
  await sender.send(picture as ImMessage, store as unknown as ImStore, transport, {
    onSaved() {},
    onSent: (code) => codes.push(code),
  })
  expect([http.requests.length, asked, codes]).toEqual([2, ['reach', 'send'], [0]])
})
