import { extensionOf } from '../../../lib_base/util/file_name'
import { fileStore } from '../../../platform/files/browser_file_store'
import type { FileStore } from '../../../platform/files/file_store'

const heifBrands = ['heic', 'heix', 'hevc', 'hevx', 'mif1', 'msf1', 'avif']

/** Fails with a text for the user unless the file is a picture. Only HEIC may go by its name. */
export async function validateImageFile(
  path: string,
  files: Pick<FileStore, 'read'> = fileStore,
): Promise<void> {
  const file = await files.read(path)
  const head = new Uint8Array((await file?.slice(0, 32).arrayBuffer()) ?? [])
  const isNamedHeif = head.length > 0 && ['heic', 'heif'].includes(extensionOf(path))
  if (!beginsAsPicture(String.fromCharCode(...head)) && !isNamedHeif) throw new Error('请选择正确的图片文件')
}

const beginsAsPicture = (head: string): boolean =>
  ['\xff\xd8\xff', '\x89PNG\r\n\x1a\n', 'GIF87a', 'GIF89a', 'BM'].some((start) => head.startsWith(start)) ||
  (head.startsWith('RIFF') && head.startsWith('WEBP', 8)) ||
  (head.startsWith('ftyp', 4) && heifBrands.includes(head.slice(8, 12)))
