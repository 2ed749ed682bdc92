/*
 * Edits the name, description, price and unit of a skill's service. The values are held by
 * `CompanionSkillServiceSettingLogic`: the text fields work on its controllers, while the two rows
 * open a picker and hand the picked id back to it. The choices in the pickers come from the
 * route's arguments, so these must parse before there is a logic at all. The save button runs
 * `saveLocal`.
 */
import type { Route } from '../../../lib_base/routers/route'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import {
  CompanionSkillServiceSettingLogic,
  DESCRIPTION_LENGTH,
  NAME_LENGTH,
} from '../../../logic/companion/companion_skill_service_setting_logic'
import { CompanionSkillServiceSettingArgs } from '../../../model/companion/companion_skill_route_args'
import { showCompanionSinglePickerSheet } from '../companion_single_picker_sheet'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import { EditorTitle, SkillEditorPage } from '../pieces/skill_editor_page'
import { SkillTapRow } from '../pieces/skill_tap_row'
import css from './service_setting_page.module.css'

export const companionSkillServiceSettingPage = defineCompanionPage({
  create: (route) => {
    const args = CompanionSkillServiceSettingArgs.tryParse(route.args)
    // Arguments that can't be parsed are returned as they came out of `tryParse`, and no logic is
    // made from them.
    return args && new CompanionSkillServiceSettingLogic(args, route)
  },
  view: ServiceSettingPage,
  invalidArgs: '服务参数无效',
})

interface Props {
  readonly logic: CompanionSkillServiceSettingLogic
  readonly route: Route
}

/**
 * `saveLocal` is handed over without its object, so it has to work when called on its own. The
 * name's limit comes from one constant for both the placeholder and the field, which keeps the two
 * in step. While no price is selected, the row gets an empty value and shows 未设置.
 */
function ServiceSettingPage({ logic, route }: Props) {
  return (
    <SkillEditorPage
      dataKey="companion_skill_service_setting"
      title="服务设置"
      saveLabel="完成"
      saveWidth={64}
      onSave={logic.saveLocal}
    >
      <EditorTitle>服务名称</EditorTitle>
      <XTextField
        controller={logic.nameController}
        class={css.name}
        placeholder={`请输入${NAME_LENGTH}个字以内`}
        label="服务名称"
        maxLength={NAME_LENGTH}
        enterKeyHint="next"
        dataKey="companion_skill_service_name_field"
      />
      <EditorTitle>
        服务说明<em>（选填）</em>
      </EditorTitle>
      <XTextField
        controller={logic.descriptionController}
        class={css.description}
        lines="fill"
        placeholder="服务名称不能描述清晰你的服务内容，就在这里补充说明吧"
        label="服务说明"
        maxLength={DESCRIPTION_LENGTH}
        dataKey="companion_skill_service_description_field"
        counterKey="companion_skill_service_description_counter"
      />
      <EditorTitle hint="为你服务设定一个合理的价格，这样才能吸引用户">服务定价</EditorTitle>
      <div class={pieces.card} data-key="companion_skill_service_price_card">
        <SkillTapRow
          title="技能价档"
          value={logic.selectedSkillPrice?.resolvedDisplayText ?? ''}
          dataKey="companion_skill_service_price_dropdown"
          valueKey="companion_skill_service_price_value"
          onTap={() => void pickPrice(logic, route)}
        />
        <SkillTapRow
          title="单位"
          value={logic.selectedUnitTemplateName}
          dataKey="companion_skill_service_unit_dropdown"
          valueKey="companion_skill_service_unit_value"
          onTap={() => void pickUnit(logic, route)}
        />
      </div>
    </SkillEditorPage>
  )
}

/**
 * Lets the companion pick one of the offered prices. The sheet is opened for `page`, the route of
 * this editor, and not for whichever route is on top.
 */
async function pickPrice(logic: CompanionSkillServiceSettingLogic, page: Route): Promise<void> {
  const { skillPriceOptions } = logic.args
  // With nothing to choose from, a toast takes the place of an empty picker, and the selection
  // stays as it is.
  if (skillPriceOptions.length === 0) return AppToast.show('暂无可选技能价档')
  const picked = await showCompanionSinglePickerSheet({
    title: '技能价档',
    pickerKey: 'companion_skill_service_price_picker',
    items: skillPriceOptions,
    // Compares ids and not objects, so the current price is found even if the logic holds another
    // object for it.
    isChosen: ({ id }) => id === logic.selectedSkillPriceOptionId,
    labelOf: ({ resolvedDisplayText }) => resolvedDisplayText,
    page,
  })
  // Leaving the picker gives nothing, and the earlier price is then kept. Only the id goes to the
  // logic.
  if (picked) logic.selectSkillPriceOption(picked.id)
}

/**
 * Takes the same path as `pickPrice`, with the units of the arguments and their plain names as
 * labels. Price and unit are picked apart from each other; neither picker narrows the other's
 * choices.
 */
async function pickUnit(logic: CompanionSkillServiceSettingLogic, page: Route): Promise<void> {
  const { unitTemplateOptions } = logic.args
  if (unitTemplateOptions.length === 0) return AppToast.show('暂无可选单位')
  const picked = await showCompanionSinglePickerSheet({
    title: '单位',
    pickerKey: 'companion_skill_service_unit_picker',
    items: unitTemplateOptions,
    isChosen: ({ id }) => id === logic.selectedUnitTemplateId,
    labelOf: ({ name }) => name,
    page,
  })
  // Without a pick the earlier unit stays.
  if (picked) logic.selectUnitTemplate(picked.id)
}
