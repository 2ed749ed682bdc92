import { effect } from '@preact/signals'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { BaseRouters } from './base_routers'
import { ModalHost } from './modal_host'
import { appNavigator } from './navigator'
import { PageHost } from './page_host'
import { RouteContext } from './route_context'
import css from './route_host.module.css'
import { type Card, RouteStage } from './route_stage'
import { useEdgeSwipe } from './use_edge_swipe'
import { useRouteFocus } from './use_route_focus'

/** Draws the open routes, one above the other, and moves them in and out. */
export function RouteHost() {
  const [stage] = useState(() => new RouteStage())
  const host = useRef<HTMLDivElement>(null)
  const cards = stage.cards

  useLayoutEffect(
    () =>
      effect(() =>
        stage.show(appNavigator.routes, (route) => route.options.entry ?? BaseRouters.find(route.name)),
      ),
    [stage],
  )

  useLayoutEffect(() => {
    let isCurrent = true
    const moving = [...(host.current?.querySelectorAll('[data-moves]') ?? [])]
    const ends = moving.flatMap((element) => element.getAnimations().map((animation) => animation.finished))
    Promise.allSettled(ends).then(() => isCurrent && stage.settle())
    return () => {
      isCurrent = false
    }
  }, [cards, stage])

  const topPage = cards.findLastIndex((card) => card.route.kind === 'page')
  return (
    <div class={css.host} ref={host}>
      {cards.map((card, index) => (
        <RouteCard key={card.route.id} card={card} stage={stage} level={index} />
      ))}
      {appNavigator.overlays.entries.map((entry) => (
        <div
          key={`overlay${entry.id}`}
          class={css.overlay}
          style={{ zIndex: entry.aboveDialogs ? cards.length : topPage }}
        >
          {entry.view()}
        </div>
      ))}
    </div>
  )
}

function RouteCard({ card, stage, level }: { card: Card; stage: RouteStage; level: number }) {
  const { route, entry } = card
  const section = useRef<HTMLElement>(null)
  // The same element at every drawing, so that moving a card never draws what is in it.
  const [content] = useState(() => {
    const ready = () => {
      // The browser has to know the place it starts from.
      section.current?.getBoundingClientRect()
      stage.ready(route)
    }
    return (
      <RouteContext.Provider value={route}>
        {entry ? (
          <PageHost route={route} entry={entry} onReady={ready} />
        ) : (
          <ModalHost route={route} onReady={ready} />
        )}
      </RouteContext.Provider>
    )
  })
  useRouteFocus(route, section)
  useEdgeSwipe(route, section, stage, entry?.transition === 'slide')
  return (
    <section
      ref={section}
      class={`${css.card} ${css[route.kind]} ${card.isHidden ? css.hidden : ''}`}
      data-route={route.name}
      data-at={placeOf(card)}
      data-motion={entry?.transition}
      style={{ zIndex: level, '--duration': entry?.durationMs && `${entry.durationMs}ms` }}
      role={route.kind === 'page' ? undefined : 'dialog'}
      aria-modal={route.kind === 'page' ? undefined : true}
      tabIndex={-1}
      inert={!route.isOnTop}
      aria-hidden={!card.isOpen || undefined}
    >
      {content}
    </section>
  )
}

/** The name under which the styles know the card's place. */
function placeOf({ stance, route, entry, front }: Card): string {
  if (stance === 'here') return stance
  const motion =
    stance === 'behind' ? front?.transition : route.kind === 'page' ? entry?.transition : route.kind
  return motion ? `${stance}-${motion}` : stance
}
