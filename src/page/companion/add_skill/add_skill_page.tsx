/*
 * The page on which a companion picks a skill to add. The logic holds the groups, the search
 * keyword and the selection; `getPageStateView` decides whether the catalogue or a state view is
 * shown, and both the empty and the error view load again through `loadInitial`. A tap on a tile
 * selects its skill, and the button in the bottom bar submits the selection.
 */
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { CompanionSkillAddLogic } from '../../../logic/companion/companion_skill_add_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { SkillCatalogue } from '../../common/skill_catalogue/skill_catalogue'
import { SkillOptionTile } from '../../common/skill_catalogue/skill_option_tile'
import { defineCompanionPage } from '../define_companion_page'
import pieces from '../pieces/pieces.module.css'
import css from './add_skill_page.module.css'

/**
 * Starts the keys of the catalogue and of the parts of its tiles, as in
 * "companion_skill_add_search_input".
 */
const pageKey = 'companion_skill_add'

interface Props {
  readonly logic: CompanionSkillAddLogic
}

export const companionSkillAddPage = defineCompanionPage({
  create: (route) => new CompanionSkillAddLogic(route),
  // The bar depends on `groups` while the catalogue draws `visibleGroups`, so a search that leaves
  // nothing visible doesn't take the button away.
  view: ({ logic }) => (
    <main class={pieces.page} data-key="companion_skill_add_page">
      <CommonAppBar title="添加新技能" />
      <div class={pieces.body}>
        {getPageStateView(
          logic,
          () => (
            <AddableSkills logic={logic} />
          ),
          {
            emptyMessage: '暂无可添加技能',
            emptyOnPressed: logic.loadInitial,
            errorActionLabel: '重新加载',
            errorOnPressed: logic.loadInitial,
          },
        )}
      </div>
      {logic.groups.length > 0 && <BottomBar logic={logic} />}
    </main>
  ),
})

const AddableSkills = ({ logic }: Props) => (
  <SkillCatalogue
    groups={logic.visibleGroups}
    keyword={logic.keyword}
    placeholder="搜索你想申请的游戏/技能"
    dataKey={pageKey}
    groupKey="id"
    tile={(skill) => {
      // Asked once for each tile, so that the pressed state, the frame and the tick can't
      // disagree.
      const isSelected = logic.isSelected(skill.id)
      return (
        <SkillOptionTile
          key={skill.id}
          skill={skill}
          dataKey={`companion_skill_add_tile_${skill.id}`}
          pageKey={pageKey}
          isSelected={isSelected}
          isFramed={isSelected}
          badge={isSelected ? { path: 'm6 10.3 2.7 2.7L14 7.5', color: '#23c562' } : undefined}
          onTap={() => logic.selectSkill(skill.id)}
        />
      )
    }}
  />
)

/**
 * The result of `submitSelection` isn't awaited here: progress shows through `isCreating`, which
 * changes the text and the loading state together.
 */
const BottomBar = ({ logic }: Props) => (
  <footer class={css.bar}>
    <XButton
      variant="primaryGradient"
      text={logic.isCreating ? '准备中...' : '下一步'}
      loading={logic.isCreating}
      width="100%"
      dataKey="companion_skill_add_next_button"
      onPressed={() => void logic.submitSelection()}
    />
  </footer>
)
