import { isLongerThan } from '../../src/lib_base/util/characters'
import { isMap, readReal, readRecords, readText } from '../../src/lib_base/util/record_reader'
import { Companions } from '../companions/companions'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Uploads } from '../uploads/uploads'
import { skillSnapshot } from './post_item'
import { Posts } from './posts'

const TEXT_LENGTH = 140
const IMAGE_COUNT = 9

/** Lets people post something, and companions say which of their skills it is about. */
export function addPublishing(sandbox: Sandbox): void {
  const { api } = sandbox
  const companions = sandbox.service(Companions)
  const uploads = sandbox.service(Uploads)

  api.user('GET', '/api/v1/dynamics/publish-skill-options', ({ userId }) =>
    companions.publishedSkillsOf(userId).map((offered) => ({
      id: offered.id,
      catalogSkillId: offered.skillId,
      ...skillSnapshot(offered),
    })),
  )

  /** The catalogue's skill that the companion offers. */
  const ownSkill = (userId: string, id: string): string => {
    const offered = companions.findPublishedSkill(id)
    if (offered?.userId !== userId) throw new ApiError(403, '只能关联自己已上架的技能')
    return offered.skillId
  }

  api.user('POST', '/api/v1/dynamics', ({ userId, body }) => {
    const text = readText(body.content)
    const images = readRecords(body.images, (image) => image)
    const video = isMap(body.video) ? body.video : undefined
    if (text === '' && images.length === 0 && !video) throw new ApiError(400, '动态内容不能为空')
    if (isLongerThan(text, TEXT_LENGTH)) throw new ApiError(400, `动态正文最多${TEXT_LENGTH}字`)
    if (images.length > IMAGE_COUNT) throw new ApiError(400, `图片最多${IMAGE_COUNT}张`)
    if (images.length > 0 && video) throw new ApiError(400, '图片和视频不能同时发布')
    const companionSkillId = readText(body.relatedCompanionSkillId)
    const ratio = readReal((video ?? images[0])?.aspectRatio)
    const { id } = sandbox.service(Posts).publish({
      authorUserId: userId,
      text,
      imageUrls: images.map(({ url }) => uploads.uploaded(url)),
      video: video && {
        url: uploads.uploaded(video.videoUrl),
        coverUrl: uploads.uploaded(video.coverUrl),
      },
      aspectRatio: ratio > 0 ? ratio : 1,
      skillId: companionSkillId && ownSkill(userId, companionSkillId),
    })
    return { postId: id, feedVisible: true, reviewMessage: '动态发布成功' }
  })
}
