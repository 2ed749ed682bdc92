/*
 * Searches for one keyword, follows a skill and a person from the results, and then repeats the
 * search from the history. Going back from each result has to lead to the results as they were.
 */
import { expect, test } from 'vitest'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { useTown } from './support/town'

const town = useTown()

test('one finds a skill and a person, and finds them again by the keywords of before', async () => {
  const [ann, bo] = await Promise.all([town.resident(), town.newcomer({ nickname: '连麦的小北' })])
  await ann.tap(at('home_search_button'))
  await ann.waitForSelector(at('search_recommendation_title'))
  // The spaces around the keyword must not survive: the history item and the input below have it
  // without them.
  await ann.fill(at('search_input'), ' 连麦 ')
  await ann.press(at('search_input'), 'Enter')
  await ann.tap(at('search_submit_button'))
  await ann.locator(at('search_skill_panel')).getByText('连麦聊天').tap()
  await ann.waitForSelector(onTop('/home/skill-companions'))
  await ann.goBack()
  await ann.tap(at('search_tab_users'))
  await atRest(ann)
  await ann.tap(`${at(`search_user_item_${bo.userId}`)} button`)
  await ann.waitForSelector(onTop('/companion/space'))
  await ann.goBack()

  await ann.tap(at('search_clear_button'))
  await ann.tap(at('search_history_item_连麦'))
  // The history item alone starts the search, on the tab for people chosen before.
  await ann.getByText(`ID: ${bo.userId}`).waitFor()
  expect(await ann.inputValue(at('search_input'))).toBe('连麦')
  await ann.fill(at('search_input'), '')
  await ann.tap(at('search_history_clear_button'))
  await ann.waitForSelector(at('search_recommendation_title'))
})
