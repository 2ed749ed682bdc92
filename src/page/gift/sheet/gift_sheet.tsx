/*
 * Shows the bottom sheet where a gift is chosen and sent. One GiftSheetLogic is made from the
 * route and handed to the receiver row, the body and the bottom bar, so they all read and change
 * the same state. The body follows `logic.state`, with the grid only for `idle`. The bottom bar
 * stands outside the cross-fade and stays in place while the body changes.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { definePage } from '../../../lib_base/routers/page_entry'
import type { Route } from '../../../lib_base/routers/route'
import { Radios } from '../../../lib_base/widgets/basic/choices'
import { CrossFade } from '../../../lib_base/widgets/basic/cross_fade'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { GiftSheetLogic } from '../../../logic/gift/gift_sheet_logic'
import { GiftBottomBar } from './gift_bottom_bar'
import { GiftGridItem } from './gift_grid_item'
import { GiftReceiverSelector } from './gift_receiver_selector'
import css from './gift_sheet.module.css'
import { GiftStateView } from './gift_state_view'

export const giftSheet = definePage({ create: (route) => new GiftSheetLogic(route), view: GiftSheet })

interface GiftSheetProps {
  readonly logic: GiftSheetLogic
  readonly route: Route
}

/**
 * `receivers` may be absent. Then the row of people is left out, and so is `data-tall`, since
 * undefined removes an attribute while the empty string keeps it for the style sheet to match.
 */
function GiftSheet({ logic, route }: GiftSheetProps) {
  const { receivers } = logic
  return (
    <XBottomDialogSheet surfaceKey="chat_gift_sheet" borderRadius="18px 18px 0 0" showDragHandle={false}>
      <div class={css.sheet} data-tall={receivers ? '' : undefined}>
        <header class={css.bar}>
          <h2 class={css.title} data-key="chat_gift_title">
            送礼物
          </h2>
          <button
            type="button"
            class={css.close}
            data-ink=""
            aria-label="关闭"
            data-key="chat_gift_close_button"
            onClick={() => route.close()}
          >
            <svg width="18" height="18" viewBox="0 0 18 18" aria-hidden="true">
              <path d="m4 4 10 10M14 4 4 14" />
            </svg>
          </button>
        </header>
        {receivers && <GiftReceiverSelector receivers={receivers} />}
        <CrossFade of={logic.state} class={css.body}>
          <Body logic={logic} />
        </CrossFade>
        <GiftBottomBar logic={logic} />
      </div>
    </XBottomDialogSheet>
  )
}

/**
 * Each state has its own view, and a state without a case would show nothing. `logic.load` is
 * handed over uncalled, and GiftStateView calls it as a plain function, so it must work without
 * `logic` as its `this`.
 */
function Body({ logic }: { readonly logic: GiftSheetLogic }) {
  switch (logic.state) {
    case 'busy':
      return <GiftStateView dataKey="chat_gift_loading" text="礼物加载中" />
    case 'error':
      return (
        <GiftStateView
          dataKey="chat_gift_error"
          text={logic.viewStateError?.message ?? ''}
          onRetry={logic.load}
        />
      )
    // GiftStateView shows its spinner unless it gets `isEmpty` or `onRetry`. There is nothing to
    // retry here, so `isEmpty` is what keeps the sheet from looking as if it were still loading.
    case 'empty':
      return <GiftStateView dataKey="chat_gift_empty" text="暂无可送礼物" isEmpty />
    case 'idle':
      return <Grid logic={logic} />
  }
}

/**
 * The selected gift is matched by `id`, so a new object for the same gift is still marked. With
 * nothing selected the comparison is with undefined, and no gift is marked.
 */
function Grid({ logic }: { readonly logic: GiftSheetLogic }) {
  const { gifts, risk, selected } = logic
  const grid = useRef<HTMLDivElement>(null)
  // A warning about a dear gift takes room from below, where the selected gift's price may stand.
  useLayoutEffect(() => {
    // Runs on mount and when the tip's text changes, not on each selection. The selected gift is
    // found by its `aria-checked`, so this relies on Radio setting that attribute; without a match
    // nothing happens. `nearest` leaves the grid where it is if the gift is already in full view.
    grid.current
      ?.querySelector('[aria-checked=true]')
      ?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }, [risk?.tip])
  return (
    <Radios ref={grid} class={css.grid} aria-label="礼物" data-key="chat_gift_grid">
      {gifts.map((gift) => (
        <GiftGridItem
          key={gift.id}
          gift={gift}
          isSelected={gift.id === selected?.id}
          onTap={() => {
            logic.selected = gift
          }}
        />
      ))}
    </Radios>
  )
}
