import { expect, test } from 'vitest'
import { Posts } from '../sandbox/posts/posts'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { openLink, openPage } from './support/inside'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const heart = `${onTop('/dynamics/detail')} ${at('dynamic_post_like')}`

const publish = (authorUserId: string, text: string) =>
  town.sandbox.world.transaction(
    () => town.sandbox.service(Posts).publish({ authorUserId, text, imageUrls: [], skillId: '' }).id,
  )

async function comment(phone: Resident, text: string): Promise<void> {
  await phone.fill(at('dynamic_comment_input'), text)
  await phone.press(at('dynamic_comment_input'), 'Enter')
  await readToast(phone, '评论成功')
}

test('two see what the other likes and says, and the space that a post was opened from knows of the like', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const postId = publish(bo.userId, '今晚有人看流星吗')
  await openPage(ann, '/companion/space', { userId: bo.userId, initialTab: 'dynamics' })
  const inSpace = ann.locator(at(`companion_space_post_${postId}`))
  await inSpace.getByText('流星').tap()
  await ann.tap(heart)
  await comment(ann, '带上我')

  await openLink(bo, `/dynamics/detail?dynamicId=${postId}`)
  await bo.waitForSelector(`${heart}[aria-label=点赞]`)
  await expect.poll(() => bo.textContent(heart)).toBe('1')
  await bo.tap(heart)
  await bo.getByText('带上我').tap()
  await comment(bo, '老地方见')

  await ann.goBack()
  await ann.waitForSelector(onTop('/companion/space'))
  await expect.poll(() => inSpace.locator(at('dynamic_post_like')).textContent()).toBe('1')
  await inSpace.getByText('流星').tap()
  await ann.getByText('老地方见').waitFor()
  await ann.getByText(/^回复 .+：$/).waitFor()
  await expect.poll(() => ann.textContent(heart)).toBe('2')
})

test('the plaza goes on as one scrolls, keeps few cards, and its place while a post is looked at', async () => {
  const phone = await town.resident()
  await openPage(phone, '/dynamics/plaza')
  const cards = phone.locator('[data-key^=dynamic_item_]')
  const list = phone.locator(`${at('dynamic_plaza_list')} > :first-child`)
  await cards.first().waitFor()
  const seen = new Set<string | null>()
  let most = 0
  while (seen.size < 60) {
    const keys = await list.evaluate((element) => {
      element.scrollTop += 700
      return [...element.querySelectorAll('[data-key^=dynamic_item_]')].map((card) =>
        card.getAttribute('data-key'),
      )
    })
    most = Math.max(most, keys.length)
    for (const key of keys) seen.add(key)
  }
  expect(most).toBeLessThanOrEqual(40)

  await atRest(phone)
  const placeOf = () => list.evaluate((element) => element.scrollTop)
  const place = await placeOf()
  // One that is whole on the screen: no tap moves the list.
  const key = await cards.evaluateAll((all) => {
    const card = all.find((each) => each.getBoundingClientRect().top > 150)
    return card!.getAttribute('data-key')!
  })
  const post = phone.locator(at(`companion_space_post_${key.replace('dynamic_item_', '')}`))
  const topOf = async () => (await post.boundingBox())?.y ?? 844
  for (const reducedMotion of ['reduce', 'no-preference'] as const) {
    await phone.emulateMedia({ reducedMotion })
    await phone.tap(at(key))
    await expect.poll(topOf).toBeLessThan(300)
    await atRest(phone)
    expect(await topOf(), reducedMotion).toBeLessThan(300)
    await phone.goBack()
    await phone.waitForSelector(onTop('/dynamics/plaza'))
    await expect.poll(placeOf).toBe(place)
    // The page that was left is drawn a moment longer.
    await post.waitFor({ state: 'detached' })
  }

  await phone.tap(at('dynamic_plaza_back_to_top'))
  await expect.poll(placeOf).toBe(0)
  await phone.waitForSelector(at('dynamic_plaza_back_to_top'), { state: 'detached' })

  // Whoever has posted something finds it on top.
  await list.evaluate((element) => element.scrollTo(0, 1500))
  await phone.tap(at('dynamic_plaza_publish'))
  await phone.fill(at('dynamic_publish_text_input'), '广场上的第一声')
  await phone.tap(at('dynamic_publish_submit_button'))
  await phone.waitForSelector(onTop('/dynamics/plaza'))
  await expect.poll(placeOf).toBe(0)
  await cards.first().getByText('广场上的第一声').waitFor()
})
