// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { appNavigator } from '../../../lib_base/routers/navigator'
import { RouteContext } from '../../../lib_base/routers/route_context'
import {
  CompanionSkillBonusRuleDraft,
  CompanionSkillPromotionOptions,
} from '../../../model/companion/companion_skill_promotion_draft'
import { showCompanionSkillBonusPromotionManageSheet } from './bonus_manage_sheet'
import { showCompanionSkillBonusPromotionPickerSheet } from './bonus_picker_sheet'
import { showCompanionSkillFirstOrderPromotionPickerSheet } from './first_order_sheet'

// Starts each test from `/home` alone, so no sheet of an earlier test is left on top for `draw` to
// find. `void` keeps the result of `replaceAll` from vitest, which would otherwise take a returned
// promise or function as part of the hook.
beforeEach(() => void appNavigator.replaceAll('/home'))

/**
 * The tests below count on these defaults: discounts of 10 to 50, reaches of 3 to 7, and room for
 * three rules.
 */
const options = CompanionSkillPromotionOptions.fromJson({})
const rule = (reachCount: number, giftCount: number) =>
  new CompanionSkillBonusRuleDraft({ reachCount, giftCount })

/** Draws the sheet on top, as the app would. */
function draw() {
  // Takes the route that is on top at this moment, so a sheet has to be asked for before it is
  // drawn.
  const route = appNavigator.top!
  // Stays outside the document, so each drawing is searched on its own.
  const root = document.createElement('div')
  // The sheets close themselves through the route in this context; without it a tap would not
  // settle their promise.
  act(() => render(<RouteContext value={route}>{route.options.view?.(route)}</RouteContext>, root))
  const find = (key: string) => root.querySelector<HTMLElement>(`[data-key="companion_skill_${key}"]`)
  // A wheel that isn't there gives an empty list, which then fails in the comparison and not with
  // an error here.
  const rows = (wheel: string) => [...(find(wheel)?.children ?? [])] as HTMLElement[]
  return {
    root,
    find,
    // A key that isn't found is passed over silently, so a wrong one shows only by its missing
    // effect.
    tap: (key: string) => act(() => find(key)?.click()),
    turn: (wheel: string, text: string) =>
      act(() =>
        rows(wheel)
          .find(({ textContent }) => textContent === text)
          ?.click(),
      ),
    /** What each wheel offers, with the row in the middle marked. */
    wheel: (name: string) =>
      rows(name).map((row) => (row.getAttribute('aria-selected') === 'true' ? '>' : '') + row.textContent),
  }
}

test('only a confirmed "不设置" takes a discount away; leaving the sheet keeps it', async () => {
  const ask = (current?: number) => showCompanionSkillFirstOrderPromotionPickerSheet(options, current)
  // 25 isn't among the amounts, so no item counts as chosen and the wheel starts on the first one.
  let answer = ask(25)
  let sheet = draw()
  expect(sheet.wheel('first_order_picker')).toEqual([
    '>不设置',
    '- 10钻',
    '- 20钻',
    '- 30钻',
    '- 40钻',
    '- 50钻',
  ])
  sheet.turn('first_order_picker', '- 30钻')
  sheet.tap('first_order_picker_confirm')
  expect(await answer).toEqual({ amount: 30 })

  // Two ways to leave: the cancel button, which has to be drawn to be tapped, and going back,
  // which needs no drawing.
  for (const leave of [() => draw().tap('first_order_picker_confirm_cancel'), () => appNavigator.back()]) {
    answer = ask(20)
    leave()
    expect(await answer).toBeUndefined()
  }
  answer = ask(20)
  sheet = draw()
  sheet.turn('first_order_picker', '不设置')
  sheet.tap('first_order_picker_confirm')
  // An empty object is an answer, while undefined above means no change. A caller that treats the
  // two alike would lose the removal of a discount.
  expect(await answer).toEqual({})
})

test('a rule starts where it was, and another reach offers its own gifts from the first', async () => {
  const answer = showCompanionSkillBonusPromotionPickerSheet(options, rule(6, 4))
  const { wheel, turn, tap } = draw()
  expect(wheel('bonus_reach_picker')).toEqual(['满3', '满4', '满5', '>满6', '满7'])
  expect(wheel('bonus_gift_picker')).toEqual(['赠1', '赠2', '赠3', '>赠4', '赠5'])
  // The gift of 4 isn't smaller than the new reach of 4, so it is no longer offered and the mark
  // returns to the first gift.
  turn('bonus_reach_picker', '满4')
  expect(wheel('bonus_gift_picker')).toEqual(['>赠1', '赠2', '赠3'])
  turn('bonus_gift_picker', '赠2')
  tap('bonus_picker_confirm')
  expect(await answer).toEqual(rule(4, 2))
})

test('what is no longer offered gives way to the first, and nothing to offer can’t be confirmed', () => {
  // Neither the test nor the sheet closes this one; the second sheet simply opens on top of it and
  // is the one drawn next.
  void showCompanionSkillBonusPromotionPickerSheet(options, rule(9, 8))
  expect(draw().wheel('bonus_reach_picker')[0]).toBe('>满3')
  const none = CompanionSkillPromotionOptions.fromJson({ reachCounts: [1, 2], giftCounts: [2, 3] })
  void showCompanionSkillBonusPromotionPickerSheet(none)
  const { root, find } = draw()
  expect(root.textContent).toContain('暂无可用满赠选项')
  expect(find('bonus_picker_confirm')).toHaveProperty('disabled', true)
})

test('the rules can be changed, removed, and added to while there is room', async () => {
  const ask = (count: number) =>
    showCompanionSkillBonusPromotionManageSheet(options, [rule(3, 1), rule(4, 1), rule(5, 2)].slice(0, count))
  const answers = []
  // Each tap closes its sheet, so every key needs a sheet of its own. The indexes count from 0:
  // `rule_1` is the second rule.
  for (const key of ['add', 'rule_1', 'delete_0']) {
    const answer = ask(2)
    draw().tap(`bonus_manage_${key}`)
    answers.push(await answer)
  }
  expect(answers).toEqual([{ type: 'add' }, { type: 'edit', index: 1 }, { type: 'delete', index: 0 }])
  // Three rules use up the room, and the add button is then absent, not just disabled.
  void ask(3)
  expect(draw().find('bonus_manage_add')).toBeNull()
})
