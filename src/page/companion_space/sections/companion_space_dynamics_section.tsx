import { useLayoutEffect, useRef } from 'preact/hooks'
import { glide } from '../../../lib_base/widgets/list/glide'
import { VirtualMasonry } from '../../../lib_base/widgets/list/virtual_masonry'
import {
  StateBusyWidget,
  StateEmptyWidget,
  StateErrorWidget,
} from '../../../lib_base/widgets/state/view_state_widget'
import type { CompanionSpaceLogic } from '../../../logic/companion_space/companion_space_logic'
import type { DynamicFeedItem } from '../../../model/dynamic/dynamic_post'
import { DynamicPostCard } from '../../common/post/dynamic_post_card'
import { managePost } from '../space_dialogs'
import css from './companion_space_dynamics_section.module.css'

interface CompanionSpaceDynamicsSectionProps {
  readonly logic: CompanionSpaceLogic
  readonly scroller: () => HTMLElement | null
  /** Another tab is what scrolls now. */
  readonly isAside: () => boolean
  /** The place in the scroll from which the tab row, with the way back, stays above the posts. */
  readonly pinnedFrom: () => number
  /** A post that the page was opened for; '' for none. */
  readonly initialPostId: string
}

/** What somebody has posted. */
export function CompanionSpaceDynamicsSection({
  logic,
  scroller,
  initialPostId,
  ...props
}: CompanionSpaceDynamicsSectionProps) {
  const { list } = logic.posts
  const placeOf = useRef<(id: string) => number | undefined>(() => undefined)
  // The list glides only to a post among the first ones: later nobody who reads is to be moved.
  const isFound = useRef<boolean>(undefined)
  if (list.hasAnswer) isFound.current ??= list.items.some(({ id }) => id === initialPostId)
  const isThere = isFound.current === true
  const show = (postId: string) => {
    const element = scroller()
    if (!element) return
    const from = element.scrollTop
    return glide(element, 400, (left) => {
      // The post's place is read anew at each step, as cards on the way may be higher than estimated.
      const above = 0.08 * element.clientHeight
      const place = Math.max((placeOf.current(postId) ?? from) - above, props.pinnedFrom())
      // The glide arrives early and stays there for a moment: the last cards are measured then, which moves
      // the post once more.
      element.scrollTop = place + (from - place) * Math.max(0, (left - 0.04) / 0.96)
    })
  }
  useLayoutEffect(() => (isThere ? show(initialPostId) : undefined), [isThere])
  const { publishedId } = logic.posts
  useLayoutEffect(() => {
    const isAbove = (placeOf.current(publishedId) ?? Infinity) < (scroller()?.scrollTop ?? 0)
    return isAbove ? show(publishedId) : undefined
  }, [publishedId])
  return (
    <div data-key="companion_space_dynamics_section" class={css.section}>
      {list.items.length === 0 ? (
        <NoPosts logic={logic} />
      ) : (
        <VirtualMasonry
          items={list.items}
          columns={1}
          rowGap={16}
          columnGap={0}
          scroller={scroller}
          isAside={props.isAside}
          placeRef={(find) => {
            placeOf.current = find
          }}
          estimateHeight={estimateHeight}
          render={(post) => <Post logic={logic} post={post} />}
        />
      )}
    </div>
  )
}

function NoPosts({ logic }: Pick<CompanionSpaceDynamicsSectionProps, 'logic'>) {
  const { state, errorMessage, load } = logic.posts.list
  return (
    <div class={css.state}>
      {state === 'busy' && <StateBusyWidget />}
      {state === 'error' && (
        <StateErrorWidget message={errorMessage} actionLabel="重试" onPressed={() => void load()} />
      )}
      {state === 'empty' && (
        <StateEmptyWidget message={logic.isSelfView ? '暂无动态' : 'TA 暂时没有公开动态'} />
      )}
    </div>
  )
}

const Post = ({ logic, post }: { readonly logic: CompanionSpaceLogic; readonly post: DynamicFeedItem }) => (
  <div
    class={css.post}
    data-key={`companion_space_post_${post.id}`}
    onClick={({ target }) => {
      // The card's own buttons do something else.
      if (!(target as Element).closest('button')) void logic.posts.open(post.id)
    }}
  >
    <DynamicPostCard
      data={post}
      heroTagPrefix="companion_space_dynamic"
      onMoreTap={() =>
        void (logic.isSelfView ? managePost(logic.posts, post.id) : logic.posts.report(post.id))
      }
      bordered
    />
  </div>
)

function estimateHeight({ excerpt, media, hasSkill }: DynamicFeedItem, width: number): number {
  const lines = Math.ceil((excerpt.length * 15) / (width - 30))
  const pictures = media ? Math.min(360, Math.max(188, (width - 30) / media.safeAspectRatio)) + 12 : 0
  return 110 + lines * 24 + pictures + (hasSkill ? 48 : 0)
}
