import { expect, test } from 'vitest'
import { Posts } from '../sandbox/posts/posts'
import { Rooms } from '../sandbox/rooms/rooms'
import { at, onTop } from './support/find'
import { openLink } from './support/inside'
import { pickPhotos } from './support/own_media'
import { useTown } from './support/town'

const town = useTown()

test('whoever and whatever breaks the rules can be reported from where one meets it, and support sees it', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const post = { authorUserId: bo.userId, text: '加我微信', imageUrls: [], skillId: '' }
  const { id: postId } = town.sandbox.service(Posts).publish(post)
  const { id: roomId, ownerUserId: hostId } = town.sandbox.service(Rooms).all()[0]!

  let count = 0
  /** What the back end is told, once the form that has just been opened is filled in. */
  async function report(reason: string) {
    await ann.tap(at(`report_reason_${reason}`))
    await pickPhotos(ann, 'report_image_add_button', [`posts/10${++count}`], { isFirst: count === 1 })
    await ann.waitForSelector(at('report_image_tile_0'))
    const sending = ann.waitForRequest((request) => request.url().endsWith('/api/v1/reports'))
    await ann.tap(at('report_submit_button'))
    const { targetType, targetId, scene } = (await sending).postDataJSON()
    await ann.waitForSelector(onTop('/report'), { state: 'detached' })
    return [targetType, targetId, scene]
  }
  const choose = () => ann.getByRole('button', { name: '举报', exact: true }).tap()

  await openLink(ann, `/dynamics/detail?dynamicId=${postId}`)
  await ann.getByText(post.text).waitFor()
  await ann.tap(at('dynamic_detail_more'))
  await ann.tap(at('dynamic_detail_report'))
  expect(await report('PRIVATE_ORDER')).toEqual(['DYNAMIC_POST', postId, 'DYNAMIC_DETAIL'])

  await openLink(ann, `/companion/space?userId=${bo.userId}&initialTab=dynamics`)
  await ann
    .locator(at(`companion_space_post_${postId}`))
    .locator(at('dynamic_post_more'))
    .tap()
  expect(await report('OTHER_VIOLATION')).toEqual(['DYNAMIC_POST', postId, 'USER_SPACE'])
  await ann.tap(at('companion_space_more'))
  await choose()
  expect(await report('FALSE_PROFILE')).toEqual(['USER_SPACE', bo.userId, 'USER_SPACE'])

  await openLink(ann, `/chat/detail?targetUserId=${bo.userId}`)
  await ann.tap(at('chat_detail_more_button'))
  await choose()
  expect(await report('FALSE_HARMFUL_INFO')).toEqual(['USER', bo.userId, 'USER_SPACE'])

  await openLink(ann, `/live-room?roomId=${roomId}`)
  await ann.locator(at(`live_room_host_seat_${roomId}`)).tap()
  await choose()
  expect(await report('VIOLATION_ORDER')).toEqual(['USER', hostId, 'USER_SPACE'])

  const desk = await ann.context().newPage()
  await desk.goto(`http://localhost:${town.port}/desk/reports`)
  expect(await desk.locator('.card').count()).toBe(5)
  await desk.getByText('的动态「加我微信」').first().waitFor()
})
