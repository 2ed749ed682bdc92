import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import { getPageStateView } from '../../../lib_base/widgets/state/page_state_view'
import { XTextField } from '../../../lib_base/widgets/text_field/x_text_field'
import { AllSkillsLogic } from '../../../logic/home/all_skills_logic'
import { CommonAppBar } from '../../common/bars/common_app_bar'
import { CommonTextIndicator } from '../../common/bars/common_text_indicator'
import { LineIcon } from '../../common/icons/line_icon'
import css from './all_skills_page.module.css'
import { SectionScroll } from './section_scroll'
import { SkillOptionTile } from './skill_option_tile'

export const allSkillsPage = definePage({
  create: () => new AllSkillsLogic(),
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
      <LineIcon path="m4.5 19.5 1-4.5L16 4.5a2.4 2.4 0 0 1 3.5 3.5L9 18.5z" size={15} />
      编辑
    </button>
  )

function Skills({ logic }: AllSkillsProps) {
  const [active, setActive] = useState(0)
  const [scroll] = useState(() => new SectionScroll(setActive))
  const list = useRef<HTMLDivElement>(null)
  const { commonSkills, visibleGroups } = logic
  const shown = Math.min(active, visibleGroups.length - 1)
  const tabs = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const [row, tab] = [tabs.current, tabs.current?.children[shown] as HTMLElement | undefined]
    if (row && tab) row.scrollTo({ left: tab.offsetLeft - row.clientWidth / 2, behavior: 'smooth' })
  }, [shown])
  return (
    <div ref={list} class={css.list} onScroll={() => scroll.follow(list.current!)}>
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
          {commonSkills.map((skill) => (
            <SkillOptionTile key={skill.id} logic={logic} skill={skill} keyPrefix="all_skills_common_tile_" />
          ))}
        </div>
      </section>
      <div class={css.head}>
        <nav ref={tabs} class={css.tabs} role="tablist">
          {visibleGroups.map(({ id, name }, index) => (
            <button
              key={id}
              type="button"
              class={css.tab}
              role="tab"
              aria-selected={index === shown}
              data-key={`all_skills_tab_${name}`}
              onClick={() => scroll.goTo(list.current!, index)}
            >
              <CommonTextIndicator
                text={name}
                textKey={`all_skills_tab_text_${name}`}
                indicatorKey={`all_skills_tab_indicator_${name}`}
                gap={5}
                indicatorWidth={15}
                indicatorHeight={2}
                selected={index === shown}
                animated
              />
            </button>
          ))}
        </nav>
      </div>
      <div class={css.search}>
        <LineIcon path="M16 16l4.5 4.5M18 10.5a7.5 7.5 0 1 1-15 0 7.5 7.5 0 0 1 15 0Z" size={18} />
        <XTextField
          controller={logic.keyword}
          class={css.field}
          dataKey="all_skills_search_input"
          placeholder="搜索你感兴趣的游戏/技能吧"
          inputMode="search"
          enterKeyHint="search"
        />
      </div>
      {visibleGroups.length === 0 && (
        <p class={css.missing} data-key="all_skills_search_empty">
          未搜索到相关技能
        </p>
      )}
      {visibleGroups.map(({ id, name, skills }) => (
        <section key={id} class={css.group} data-section="">
          <h2 class={css.title} data-key={`all_skills_group_${name}`}>
            {name}
          </h2>
          <div class={css.grid}>
            {skills.map((skill) => (
              <SkillOptionTile key={skill.id} logic={logic} skill={skill} keyPrefix="all_skills_grid_tile_" />
            ))}
          </div>
        </section>
      ))}
      {visibleGroups.length > 0 && <div class={css.tail} data-key="all_skills_tail_spacer" />}
    </div>
  )
}
