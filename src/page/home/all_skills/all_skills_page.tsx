/*
 * Shows the skills in groups under a row of common ones, and lets the user change the selection.
 * AllSkillsLogic holds the edit mode, the keyword and the selection. Actions enters and leaves the
 * mode, while both lists of Skills draw their entries through Tile, which asks the logic about its
 * skill and passes taps back. getPageStateView chooses between the skills and a view of the page's
 * state, and gets `loadSkillGroups` as the way to load again.
 */
import { definePage } from '../../../lib_base/routers/page_entry'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { AllSkillsLogic } from '../../../logic/home/all_skills_logic'
import type { InterestCategoryOption } from '../../../model/companion/skill_catalogue'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { LineIcon, pencilPath } from '../../common/icons/line_icon'
import { SkillCatalogue } from '../../common/skill_catalogue/skill_catalogue'
import { SkillOptionTile } from '../../common/skill_catalogue/skill_option_tile'
import css from './all_skills_page.module.css'

export const allSkillsPage = definePage({
  create: () => new AllSkillsLogic(),
  // The skills are passed as a function, so a state view can be shown without building them.
  view: ({ logic }) => (
    <main class={css.page}>
      <CommonAppBar
        appBarKey="all_skills_app_bar"
        backButtonKey="all_skills_back_button"
        title={<span data-key="all_skills_title">全部分类</span>}
        actions={<Actions logic={logic} />}
      />
      <div class={css.body}>
        {getPageStateView(
          logic,
          () => (
            <Skills logic={logic} />
          ),
          {
            emptyOnPressed: logic.loadSkillGroups,
            errorActionLabel: '重新加载',
            errorOnPressed: logic.loadSkillGroups,
          },
        )}
      </div>
    </main>
  ),
})

interface AllSkillsProps {
  readonly logic: AllSkillsLogic
}

/**
 * Outside edit mode one button enters it; in edit mode two others take its place. The one that
 * saves is disabled during a save, so a second tap can't start another, while cancelling stays
 * possible.
 */
const Actions = ({ logic }: AllSkillsProps) =>
  logic.isEditing ? (
    <div class={css.actions}>
      <button type="button" data-key="all_skills_cancel_button" onClick={() => logic.cancelEditMode()}>
        取消
      </button>
      <button
        type="button"
        data-key="all_skills_done_button"
        disabled={logic.isSaving}
        onClick={() => void logic.saveSelection()}
      >
        完成
      </button>
    </div>
  ) : (
    <button
      type="button"
      class={css.edit}
      data-ink=""
      data-key="all_skills_edit_button"
      onClick={() => logic.enterEditMode()}
    >
      <LineIcon path={pencilPath} size={15} />
      编辑
    </button>
  )

function Skills({ logic }: AllSkillsProps) {
  const { commonSkills, visibleGroups, keyword } = logic
  // Takes the prefix first and returns the function that draws a skill, so both lists share one
  // way to draw. The same skill may stand in both: the prefixes keep its data keys apart, and its
  // `id` can be the key twice because the lists have different parents.
  const tile = (keyPrefix: string) => (skill: InterestCategoryOption) => (
    <Tile key={skill.id} logic={logic} skill={skill} dataKey={keyPrefix + skill.name} />
  )
  return (
    <SkillCatalogue
      groups={visibleGroups}
      keyword={keyword}
      placeholder="搜索你感兴趣的游戏/技能吧"
      dataKey="all_skills"
      groupKey="name"
      tile={tile('all_skills_grid_tile_')}
    >
      <section class={css.common}>
        <h2 class={css.title} data-key="all_skills_common_title">
          常用
        </h2>
        <div class={css.row}>
          {commonSkills.length === 0 && (
            <p class={css.nothing} data-key="all_skills_common_empty">
              暂无常用技能
            </p>
          )}
          {commonSkills.map(tile('all_skills_common_tile_'))}
        </div>
      </section>
    </SkillCatalogue>
  )
}

/**
 * `dataKey` is the whole key with the skill's name already in it, unlike the prefixes that Skills
 * works with.
 */
interface TileProps extends AllSkillsProps {
  readonly skill: InterestCategoryOption
  readonly dataKey: string
}

/** While the user chooses, its badge tells what a tap does. */
function Tile({ logic, skill, dataKey }: TileProps) {
  const isSelected = logic.isSkillSelected(skill)
  // `M6 10h8` is a level stroke from 6 to 14, a minus for a selected skill. `M10 6v8` crosses it
  // in the middle and makes the plus for one that isn't selected.
  const badge = isSelected
    ? { path: 'M6 10h8', color: '#ff5a5f' }
    : { path: 'M6 10h8M10 6v8', color: '#17b155' }
  // Outside edit mode both values are undefined rather than false, because the skill isn't up for
  // choice then, which differs from not being chosen. `tapSkill` is called in either mode, so it
  // is the logic that decides what a tap means.
  return (
    <SkillOptionTile
      skill={skill}
      dataKey={dataKey}
      pageKey="all_skills"
      isSelected={logic.isEditing ? isSelected : undefined}
      badge={logic.isEditing ? { ...badge, dataKey: `all_skills_badge_${skill.name}` } : undefined}
      onTap={() => logic.tapSkill(skill)}
    />
  )
}
