import { expect, test, vi } from 'vitest'
import { ImageUtils } from '../../lib_base/image/image_utils'
import { warmUpImageProvider } from '../../lib_base/image/warm_up_image_provider'
import { RecursiveImageCompressUtil } from './recursive_image_compress_util'

const recipe = {
  outputExtension: 'jpg',
  attempts: [
    { longestSide: 2048, quality: 90 },
    { longestSide: 900, quality: 70 },
  ],
}

/** Compresses to pictures of these sizes in turn, and tells what was asked for. */
async function compress(sizes: readonly number[], imageSize?: { width: number; height: number }) {
  const asked: string[] = []
  const result = RecursiveImageCompressUtil.compressFileRecursively({
    path: '/tmp/a.png',
    recipe,
    targetBytes: 100,
    oversizeErrorMessage: '图片过大',
    processingErrorMessage: '图片处理失败',
    imageSize,
    async compressWithFile(_, { width, height }, quality) {
      asked.push(`${width}x${height} ${quality}`)
      return new Blob(['x'.repeat(sizes[asked.length - 1] ?? 0)])
    },
  })
  const outcome = await result.then(
    ({ attemptCount }) => attemptCount,
    (error: Error) => error.message,
  )
  return [outcome, ...asked]
}

test.each([
  ['the first that fits', [100], { width: 1200, height: 800 }, [1, '1200x800 90']],
  ['a smaller one', [101, 100], { width: 1200, height: 800 }, [2, '1200x800 90', '900x600 70']],
  ['a thin one', [101, 9], { width: 4000, height: 1 }, [2, '2048x1 90', '900x1 70']],
  ['an unknown size', [9], { width: 0, height: 800 }, [1, '2048x2048 90']],
  ['none that fits', [999, 101], undefined, ['图片过大', '2048x2048 90', '900x900 70']],
  ['no picture', [0], undefined, ['图片处理失败', '2048x2048 90']],
])('%s', async (_, sizes, imageSize, expected) => {
  expect(await compress(sizes, imageSize)).toEqual(expected)
})

test('a picture that comes late keeps nobody waiting', async () => {
  const open = vi.spyOn(ImageUtils, 'open').mockReturnValue(new Promise(() => {}))
  await warmUpImageProvider('https://cdn.test/a.webp', { timeoutMs: 5 })
  await warmUpImageProvider(' ')
  expect(open).toHaveBeenCalledOnce()
  open.mockRejectedValue(new Error('gone'))
  await warmUpImageProvider('https://cdn.test/a.webp')
  open.mockRestore()
})
