/*
 * Checks that adding the phone's origin to stored JSON and taking it off again are exact
 * opposites.
 */
import { expect, test } from 'vitest'
import { withOrigin, withoutOrigin } from './own_files'

test('own files travel under the phone’s address, other addresses as they are', () => {
  const stored = JSON.stringify({
    avatar: '/media/a.svg',
    extra: JSON.stringify({ photo: '/uploads/b.png' }),
    other: ['https://example.com/media/c.png', 'see /media/ or /uploads/'],
  })
  const sent = withOrigin(stored, 'http://127.0.0.1:8080')
  expect(sent).toContain('"http://127.0.0.1:8080/media/a.svg"')
  expect(sent).toContain('\\"http://127.0.0.1:8080/uploads/b.png\\"')
  // Only the two own files change: the foreign address and the sentence have no quote right before
  // "/media/" or "/uploads/".
  expect(sent.match(/127\.0\.0\.1/g)).toHaveLength(2)
  expect(withoutOrigin(sent, 'http://127.0.0.1:8080')).toBe(stored)
})
