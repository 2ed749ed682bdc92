import { type ReadonlySignal, signal } from '@preact/signals'
import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { AppSystemUiRegion } from '../../../lib_base/widgets/basic/app_system_ui_region'
import { PageScroll } from '../../../lib_base/widgets/pager/page_scroll'
import { SnapPager } from '../../../lib_base/widgets/pager/snap_pager'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type { SpaceChoice } from '../../../logic/companion_space/space_choice'
import type { CompanionSpaceProfileResp } from '../../../model/companion_space/companion_space_profile_resp'
import { darkIcons, lightIcons } from '../../../platform/system_bars/system_bars'
import { CommonEasyRefresh } from '../../common/list/common_easy_refresh'
import { CompanionSpaceDynamicsSection } from '../sections/companion_space_dynamics_section'
import { CompanionSpaceProfileSection } from '../sections/companion_space_profile_section'
import { CompanionSpaceSkillSection } from '../sections/companion_space_skill_section'
import css from './companion_space_tab_page_view.module.css'
import { CompanionSpaceTabsBar } from './companion_space_tabs_bar'
import { OneScroll } from './one_scroll'

interface CompanionSpaceTabPageViewProps {
  readonly logic: CompanionSpaceLogic
  readonly choice: SpaceChoice
  readonly space: CompanionSpaceProfileResp
  readonly head: ComponentChild
  readonly initialPostId: string
  readonly onBack: () => void
}

const postsIndex = 1
const tapMs = 240
const followMs = 220

/** The pages are the profile, the posts, and one for each skill. */
function selectedPage(
  { skills }: CompanionSpaceProfileResp,
  { shownTab, selectedSkill }: SpaceChoice,
): number {
  if (shownTab !== 'skill') return shownTab === 'dynamics' ? postsIndex : 0
  return postsIndex + 1 + skills.findIndex(({ id }) => id === selectedSkill?.id)
}

/** The head, and below it a page for each tab; all of it scrolls as one. */
export function CompanionSpaceTabPageView({
  logic,
  choice,
  space,
  head,
  initialPostId,
  onBack,
}: CompanionSpaceTabPageViewProps) {
  const scroller = useRef<HTMLElement | null>(null)
  const tabRow = useRef<HTMLDivElement>(null)
  const frame = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const index = selectedPage(space, choice)
  const selectPage = (page: number, selectSkill: (skillId: string) => void) => {
    const skill = logic.space?.skills[page - postsIndex - 1]
    if (skill) selectSkill(skill.id)
    else choice.selectTab(page === postsIndex ? 'dynamics' : 'profile')
  }
  const [{ pages, whole, shown }] = useState(() => {
    const shown = signal(index)
    const whole = new OneScroll()
    const pages: PageScroll = new PageScroll(index, {
      onMove: () => {
        const { nearest } = pages
        if (nearest !== shown.peek()) {
          shown.value = nearest
          // Also before it rests: what shows most is what would be ordered.
          selectPage(nearest, choice.turnToSkill)
        }
        whole.draw()
        // The posts come into sight beside the current page, and shouldn't be empty. What has failed waits for a turn.
        const { list } = logic.posts
        if (Math.abs(pages.place - postsIndex) < 1 && list.state !== 'error') void list.loadIfNeeded()
      },
      onRest: (rested) => whole.rest(rested),
    })
    return { pages, whole, shown }
  })
  useLayoutEffect(() => {
    if (scroller.current && tabRow.current && frame.current && box.current)
      return whole.attach({
        scroller: scroller.current,
        tabRow: tabRow.current,
        frame: frame.current,
        box: box.current,
        pages,
      })
  }, [])
  useLayoutEffect(() => whole.watchPages())
  const goTo = (next: number, ms: number) => {
    shown.value = next
    pages.goTo(next, ms)
  }
  useLayoutEffect(() => {
    if (index !== shown.peek()) goTo(index, Math.abs(index - pages.index) > 1 ? 0 : followMs)
  }, [index])

  const { list } = logic.posts
  const isOwn = logic.isSelfView || undefined
  return (
    <CommonEasyRefresh
      controller={list.refreshController}
      onLoad={
        choice.shownTab === 'dynamics' && list.items.length > 0 && list.hasMore ? list.loadMore : undefined
      }
      loadAhead={600}
      loadFailedText="加载更多动态失败，请稍后重试"
      scrollerRef={(element) => {
        scroller.current = element
      }}
      dataKey="companion_space_scroll_view"
    >
      <Head isPinned={whole.isPinned}>{head}</Head>
      <CompanionSpaceTabsBar
        barRef={tabRow}
        tabs={[
          { key: 'companion_space_tab_profile', label: '资料' },
          { key: 'companion_space_tab_dynamics', label: '动态' },
          ...space.skills.map(({ id, skillName }, place) => ({
            key: place === 0 ? 'companion_space_tab_skill' : `companion_space_tab_skill_${id}`,
            label: skillName,
            isSkill: true,
          })),
        ]}
        selectedIndex={shown}
        isPinned={whole.isPinned}
        onTap={(tapped) => {
          goTo(tapped, tapMs)
          selectPage(tapped, choice.selectSkill)
        }}
        onBack={onBack}
      />
      <div ref={frame} class={css.frame}>
        <SnapPager scroll={pages} boxRef={box} class={css.pages}>
          <div class={css.page} data-own={isOwn}>
            <CompanionSpaceProfileSection logic={logic} space={space} />
          </div>
          <div class={css.page} data-own={isOwn && 'posts'}>
            <CompanionSpaceDynamicsSection
              logic={logic}
              scroller={() => scroller.current}
              isAside={() => whole.isAside(postsIndex)}
              pinnedFrom={() => whole.pinnedFrom}
              initialPostId={initialPostId}
            />
          </div>
          {space.skills.map((skill) => (
            <div key={skill.id} class={css.page} data-own={isOwn}>
              <CompanionSpaceSkillSection logic={logic} choice={choice} space={space} skill={skill} />
            </div>
          ))}
        </SnapPager>
      </div>
    </CommonEasyRefresh>
  )
}

interface HeadProps {
  readonly isPinned: ReadonlySignal<boolean>
  readonly children: ComponentChild
}

/** Photos want light icons in the system's bar, the white tab row dark ones. */
const Head = ({ isPinned, children }: HeadProps) => (
  <AppSystemUiRegion style={isPinned.value ? darkIcons : lightIcons}>{children}</AppSystemUiRegion>
)
