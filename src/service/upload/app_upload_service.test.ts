/*
 * Runs AppUploadService against an in-memory file store and a fake HTTP engine that answers both
 * the signing request and the PUT. The helper folds each upload into one result, the access URL or
 * the error's message, so the failure table can compare plain texts. The recorded requests then
 * show what was really sent.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { FakeHttp, RawReply } from '../../lib_base/testing/fake_http'
import { memoryFileStore } from '../../platform/files/file_store'
import { AppUploadService } from './app_upload_service'

const address = {
  uploadUrl: 'https://store/put?signature=s',
  accessUrl: ' https://store/a.jpg ',
  expiresAt: 1,
}

async function upload(
  path: string,
  { reply = new RawReply(''), presigned = address as unknown, mimeType = '' } = {},
) {
  const files = memoryFileStore()
  // '/a.heic' has an extension without a known content type; the last three names are there
  // because they yield no extension at all.
  for (const name of ['/a.JPG', '/a.heic', '/a', '/.jpg', '/a.txt.']) await files.write(name, 'bytes')
  await files.write('/empty.jpg', '')
  const http = new FakeHttp()
    .on('POST /api/v1/uploads/presigned-url', () => presigned)
    .on('PUT /put', () => reply)
  // One fake serves the API client and the direct PUT, so its list holds the signing request first
  // and the PUT second.
  const service = new AppUploadService({ files, http, api: new ApiClient(http) })
  const result = await service.uploadLocalFile(path, 'liveRoomCover', { mimeType }).then(
    ({ accessUrl }) => accessUrl,
    (error) => error.message,
  )
  return { result, requests: http.requests }
}

test('a file goes to the address that the back end signed, with nothing but its type', async () => {
  // The blanks check the trimming: the path becomes '/a.JPG', and the blank type gives way to the
  // one looked up for jpg.
  const { result, requests } = await upload(' /a.JPG ', { mimeType: ' ' })
  expect(result).toBe('https://store/a.jpg')
  const [ask, put] = requests
  expect(JSON.parse(String(ask?.body))).toEqual({ scene: 'LIVE_ROOM_COVER', extension: 'jpg' })
  expect(put).toMatchObject({
    url: address.uploadUrl,
    headers: { 'content-type': 'image/jpeg' },
    timeoutMs: 0,
  })
  // toMatchObject lets extra headers pass, so this count is what proves that no token goes along.
  expect(Object.keys(put?.headers ?? {})).toHaveLength(1)
  const heic = (await upload('/a.heic')).requests[1]
  expect(heic?.headers['content-type']).toBe('application/octet-stream')
})

const failed = '上传失败，请稍后重试'
test.each([
  ['  ', {}, '上传文件路径不能为空'],
  ['/none.jpg', {}, '上传文件不存在'],
  ['/a', {}, '无法识别上传文件格式'],
  ['/.jpg', {}, '无法识别上传文件格式'],
  ['/a.txt.', {}, '无法识别上传文件格式'],
  ['/empty.jpg', {}, '上传文件内容不能为空'],
  ['/a.JPG', { presigned: new ApiResult(7, undefined, '不支持') }, '不支持'],
  ['/a.JPG', { presigned: new ApiResult(0) }, '签名失败，请重试'],
  ['/a.JPG', { presigned: { ...address, accessUrl: ' ' } }, '文件访问地址为空，请稍后重试'],
  [
    '/a.JPG',
    { reply: new RawReply('<Code>accessDENIED', 403) },
    '上传通道未授权，请联系管理员检查 TOS PutObject 权限',
  ],
  ['/a.JPG', { reply: new RawReply('expired', 403) }, failed],
  ['/a.JPG', { reply: new RawReply('', 201) }, failed],
])('%j fails with %j: %s', async (path, given, message) => {
  expect((await upload(path, given)).result).toBe(message)
})
