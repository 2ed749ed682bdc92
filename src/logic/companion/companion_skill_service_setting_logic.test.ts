/*
 * Opens the service setting logic on a real route and checks what it preselects, which fault it
 * names first and what it hands back. `open` pushes the page and gives the logic the top route, so
 * `result` settles when `saveLocal` closes that route with the finished draft. Faults come as
 * toasts, which `save` clears before a try so that the first entry belongs to that try.
 */
import { expect, test } from 'vitest'
import { appNavigator } from '../../lib_base/routers/navigator'
import { toasts } from '../../lib_base/testing/toasts'
import { CompanionSkillServiceSettingArgs } from '../../model/companion/companion_skill_route_args'
import {
  CompanionSkillPriceOption,
  CompanionSkillServiceItemDraft,
} from '../../model/companion/companion_skill_service_item_draft'
import { CompanionUnitTemplateOption } from '../../model/companion/companion_unit_template_option'
import { CompanionSkillServiceSettingLogic } from './companion_skill_service_setting_logic'

/**
 * The blank id comes first on purpose: it must be passed over when no price is the default.
 */
const prices = [{ id: ' ' }, { id: 'a', diamondAmount: 9 }, { id: 'b', diamondAmount: 25, isDefault: 1 }]
const open = (item?: object, skillPriceOptions: readonly object[] = prices) => {
  void appNavigator.replaceAll('/home')
  const result = appNavigator.push('/companion/skill-management/detail/service-setting')
  const args = new CompanionSkillServiceSettingArgs({
    companionSkillId: '1',
    catalogSkillId: 'canyon',
    serviceItemId: '',
    serviceItem: item && CompanionSkillServiceItemDraft.fromJson(item),
    skillPriceOptions: skillPriceOptions.map((json) => CompanionSkillPriceOption.fromJson(json)),
    unitTemplateOptions: [CompanionUnitTemplateOption.fromJson({ id: 'round', name: '局' })],
    nextSortOrder: 3,
  })
  return { logic: new CompanionSkillServiceSettingLogic(args, appNavigator.top!), result }
}

test('a new service asks for what is missing, one thing at a time, and is handed over whole', async () => {
  const { logic, result } = open()
  const save = () => {
    toasts.length = 0
    logic.saveLocal()
    return toasts[0]
  }
  expect(save()).toBe('请填写服务名称')
  // The family emoji is several code points joined together but counts as one character, so 13 of
  // them are one too many and 12 just fit.
  logic.nameController.text = '👨‍👩‍👧'.repeat(13)
  expect(save()).toBe('服务名称不能超过12个字')
  logic.nameController.text = ` ${'👨‍👩‍👧'.repeat(12)} `
  logic.descriptionController.text = '好'.repeat(151)
  expect(save()).toBe('服务说明不能超过150个字')
  logic.descriptionController.text = '好'.repeat(150)
  // An id that isn't offered clears the choice, although b was preselected.
  logic.selectSkillPriceOption('gone')
  expect(save()).toBe('请选择技能价档')
  logic.selectSkillPriceOption('b')
  expect(save()).toBe('请选择单位')
  logic.selectUnitTemplate(' round ')
  expect(save()).toBe('已更新，返回后点击保存生效')
  // With no item and an empty `serviceItemId`, the draft gets a local id; name and unit id come
  // back trimmed.
  expect(await result).toEqual({
    id: expect.stringMatching(/^local-\d+$/),
    name: '👨‍👩‍👧'.repeat(12),
    description: '好'.repeat(150),
    skillPriceOptionId: 'b',
    skillPriceText: '25钻',
    unitPrice: 25,
    unitTemplateId: 'round',
    unitTemplateName: '局',
    sortOrder: 3,
  })
})

// The columns are the title, the item, the prices offered and the id expected. An item whose price
// is gone must not slip to the usual price, or its price would change unnoticed.
test.each([
  ['the usual price', undefined, prices, 'b'],
  ['the first price when none is usual', undefined, prices.slice(0, 2), 'a'],
  ['nothing where there is no price', undefined, [], undefined],
  ['its own price', { skillPriceOptionId: 'a' }, prices, 'a'],
  ['nothing when its price is gone', { skillPriceOptionId: 'old' }, prices, undefined],
])('a service starts with %s', (_, item, options, id) => {
  expect(open(item, options).logic.selectedSkillPrice?.id).toBe(id)
})
