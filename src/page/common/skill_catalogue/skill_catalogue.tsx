/*
 * Shows skills in sections by group, under a row of tabs and a search field, all in one scrolling
 * element. Scrolling and taps on tabs both go through one `SectionScroll`, which reports the
 * section being read as an index, and the selected tab follows from that. Tabs and sections are
 * drawn from the same array in the same order, so an index means the same group in both.
 */
import type { ComponentChild, ComponentChildren } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { TextController } from '../../../lib_base/controller/text_controller'
import { Tab, Tabs } from '../../../lib_base/widgets/basic/choices'
import type { InterestCategoryOption, SkillGroupOption } from '../../../model/companion/skill_catalogue'
import { CommonTextIndicator } from '../bars/common_text_indicator'
import { SearchField } from '../search/search_field'
import { SectionScroll } from './section_scroll'
import css from './skill_catalogue.module.css'

interface SkillCatalogueProps {
  /** The groups that the keyword has found. */
  readonly groups: readonly SkillGroupOption[]
  /**
   * The search field edits it, and its effect comes back from outside as other `groups`: nothing
   * is filtered here.
   */
  readonly keyword: TextController
  readonly placeholder: string
  /** Starts the keys of its views: "all_skills" gives "all_skills_search_input". */
  readonly dataKey: string
  /** Which property of a group ends the keys of its views. */
  readonly groupKey: 'id' | 'name'
  /**
   * Handed straight to `map`, so what it returns should carry its own `key`.
   */
  readonly tile: (skill: InterestCategoryOption) => ComponentChild
  /** Stands above it, and scrolls away first. */
  readonly children?: ComponentChildren
}

/** The skills of the catalogue by their groups, with a tab for each group and a search. */
export function SkillCatalogue({ groups, dataKey, groupKey, tile, ...props }: SkillCatalogueProps) {
  const [active, setActive] = useState(0)
  // Made once, because it remembers that a glide is running. A new one on each render would forget
  // that, and the glide's own scroll events would move the selection.
  const [scroll] = useState(() => new SectionScroll(setActive))
  const list = useRef<HTMLDivElement>(null)
  const tabs = useRef<HTMLDivElement>(null)
  // A search can leave fewer groups than `active` counts on: with index 5 and two groups left it
  // gives 1. Without groups it gives -1, for which the effect below finds no tab and does nothing.
  const shown = Math.min(active, groups.length - 1)
  useLayoutEffect(() => {
    const [row, tab] = [tabs.current, tabs.current?.children[shown] as HTMLElement | undefined]
    // A tab at 400 in a row 300 wide asks for 250. For the first tabs the result can be negative,
    // which the browser takes as 0.
    if (row && tab) row.scrollTo({ left: tab.offsetLeft - row.clientWidth / 2, behavior: 'smooth' })
  }, [shown])
  return (
    <div
      ref={list}
      class={css.list}
      data-key={`${dataKey}_scroll_view`}
      onScroll={() => scroll.follow(list.current!)}
    >
      {props.children}
      <Tabs ref={tabs} class={css.tabs}>
        {groups.map((group, index) => (
          <Tab
            key={group.id}
            class={css.tab}
            isSelected={index === shown}
            data-key={`${dataKey}_tab_${group[groupKey]}`}
            onClick={() => scroll.goTo(list.current!, index)}
          >
            <CommonTextIndicator
              text={group.name}
              textKey={`${dataKey}_tab_text_${group[groupKey]}`}
              indicatorKey={`${dataKey}_tab_indicator_${group[groupKey]}`}
              gap={5}
              indicatorWidth={15}
              indicatorHeight={2}
              selected={index === shown}
              animated
            />
          </Tab>
        ))}
      </Tabs>
      <SearchField
        controller={props.keyword}
        class={css.search}
        dataKey={`${dataKey}_search_input`}
        placeholder={props.placeholder}
      />
      {groups.length === 0 && (
        <p class={css.missing} data-key={`${dataKey}_search_empty`}>
          未搜索到相关技能
        </p>
      )}
      {groups.map((group) => (
        <section key={group.id} class={css.group} data-section="">
          <h2 class={css.title} data-key={`${dataKey}_group_${group[groupKey]}`}>
            {group.name}
          </h2>
          <div class={css.grid}>{group.skills.map(tile)}</div>
        </section>
      ))}
      {groups.length > 0 && <div class={css.tail} data-key={`${dataKey}_tail_spacer`} />}
    </div>
  )
}
