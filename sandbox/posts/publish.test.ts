import { beforeAll, expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Accounts } from '../accounts/accounts'
import { residentIds } from '../accounts/people'
import { Companions } from '../companions/companions'

const backEnd = useBackEnd()
let me = ''
let her = ''
beforeAll(() => {
  ;[me = '', her = ''] = residentIds(backEnd.sandbox.service(Accounts))
})

async function upload(scene: string, extension: string): Promise<string> {
  const body = { scene, extension }
  const { data } = await backEnd.call('POST', '/api/v1/uploads/presigned-url', { as: me, body })
  await fetch(data.uploadUrl, { method: 'PUT', body: 'bytes' })
  return data.accessUrl
}
const publish = (body: object) => backEnd.call('POST', '/api/v1/dynamics', { as: me, body })
const newestOf = async (userId: string) =>
  (await backEnd.call('GET', `/api/v1/dynamics/users/${userId}`, { as: her })).data.items[0]

test('pictures come in their order, a video with its cover, a skill as its buyers see it', async () => {
  const urls = [await upload('DYNAMIC_IMAGE', 'png'), await upload('DYNAMIC_IMAGE', 'jpg')]
  const { data: options } = await backEnd.call('GET', '/api/v1/dynamics/publish-skill-options', { as: me })
  const images = urls.map((url) => ({ url, width: 30, height: 20, aspectRatio: 1.5 }))
  const { data } = await publish({ content: ' 两张 ', images, relatedCompanionSkillId: options[0].id })
  expect(data).toMatchObject({ feedVisible: true })
  const { skillName, priceText } = options[0]
  expect(await newestOf(me)).toMatchObject({
    id: data.postId,
    excerpt: '两张',
    contentType: 'IMAGE',
    media: { sourceUrls: urls, aspectRatio: 1.5, mediaCount: 2 },
    relatedCompanionSkillId: options[0].id,
    relatedSkillSnapshot: { skillName, priceText },
  })

  const [videoUrl, coverUrl] = [
    await upload('DYNAMIC_VIDEO', 'mp4'),
    await upload('DYNAMIC_VIDEO_COVER', 'jpg'),
  ]
  await publish({ content: '', images: [], video: { videoUrl, coverUrl, aspectRatio: 0.5 } })
  expect(await newestOf(me)).toMatchObject({
    contentType: 'VIDEO',
    media: { videoUrl, thumbUrl: coverUrl, aspectRatio: 0.5, hasVideo: true },
  })
})

test('nobody posts nothing, too much, what was never uploaded, or another’s skill', async () => {
  const url = await upload('DYNAMIC_IMAGE', 'png')
  const [hers] = backEnd.sandbox.service(Companions).publishedSkillsOf(her)
  const { id } = await newestOf(me)
  for (const [code, body] of [
    [400, { content: ' ' }],
    [400, { content: '长'.repeat(141) }],
    [400, { images: Array.from({ length: 10 }, () => ({ url })) }],
    [400, { images: [{ url }], video: { videoUrl: url, coverUrl: url } }],
    [400, { images: [{ url: 'https://example.com/a.png' }] }],
    [400, { images: [{ url: url.replace(/[^/]+$/, 'none.png') }] }],
    [400, { video: { videoUrl: url } }],
    [403, { content: '好', relatedCompanionSkillId: hers?.id }],
  ] as const)
    expect((await publish(body)).code, JSON.stringify(body).slice(0, 60)).toBe(code)
  expect((await newestOf(me)).id).toBe(id)
})
