/*
 * Checks which source a text resolves to, going by how it begins once trimmed. Nothing is opened,
 * so the files needn't exist.
 */
import { expect, test } from 'vitest'
import { ImageUtils } from './image_utils'

// 'AAAA' is valid base64; `atob` throws on '%%%', and an empty payload is turned down before it is
// decoded.
test.each([
  [' file:///cache/a.jpg ', { kind: 'file', path: '/cache/a.jpg' }],
  ['/cache/a.jpg', { kind: 'file', path: '/cache/a.jpg' }],
  ['assets/home/a.webp', { kind: 'asset', path: 'assets/home/a.webp' }],
  ['https://example.com/a.jpg', { kind: 'network', url: 'https://example.com/a.jpg' }],
  ['data:image/png;base64,AAAA', { kind: 'memory', address: 'data:image/png;base64,AAAA' }],
  ['data:image/png;base64,', undefined],
  ['data:image/png;base64,%%%', undefined],
  ['ftp://example.com/a.jpg', undefined],
  ['a.jpg', undefined],
  ['  ', undefined],
])('%j names a picture', (text, source) => {
  expect(ImageUtils.resolveImageProvider(text)).toEqual(source)
})
