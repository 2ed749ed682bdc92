import { effect } from '@preact/signals'
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { BaseRouters } from './base_routers'
import { ModalHost } from './modal_host'
import { appNavigator } from './navigator'
import { PageHost } from './page_host'
import { RouteContext } from './route_context'
import css from './route_host.module.css'
import { type Card, RouteStage } from './route_stage'
import { useSecondTapShield } from './second_tap_shield'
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
    const running = moving
      .flatMap((element) => element.getAnimations())
      .filter(({ playState }) => playState !== 'finished')
    Promise.all(running.map(endOf)).then(() => isCurrent && stage.settle())
    return () => {
      isCurrent = false
    }
  }, [cards, stage])

  useLayoutEffect(() => {
    const frame = requestAnimationFrame(() => stage.drawn())
    return () => cancelAnimationFrame(frame)
  }, [cards, stage])

  const { onPointerDownCapture, shieldOver } = useSecondTapShield(host)
  const topPage = cards.findLastIndex((card) => card.route.kind === 'page')
  return (
    <div class={css.host} ref={host} onPointerDownCapture={onPointerDownCapture}>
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
      {shieldOver(cards)}
    </div>
  )
}

/** In older Chromium a cancelled animation whose promise `finished` was asked for keeps its page in memory for ever. */
const endOf = (animation: Animation) =>
  new Promise((done) => {
    animation.onfinish = done
    animation.oncancel = done
  })

function RouteCard({ card, stage, level }: { card: Card; stage: RouteStage; level: number }) {
  const { route, entry } = card
  const section = useRef<HTMLElement>(null)
  // The same element at every drawing, so that moving a card never draws what is in it.
  const [content] = useState(() => {
    const ready = () => {
      // The browser has to know the place that the card starts from.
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
  useEdgeSwipe(route, section, stage, entry !== undefined && !entry.transition)
  return (
    <section
      ref={section}
      class={`${css.card} ${css[route.kind]} ${card.isHidden ? css.hidden : ''}`}
      data-route={route.name}
      data-at={placeOf(card)}
      data-motion={entry?.transition}
      style={{ zIndex: level, '--duration': durationOf(card) }}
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

/** What takes a page's place fades in over it, and neither moves. */
const fadesIn = ({ isOpen, route, entry }: Card) => isOpen && route.options.isReplacing && !entry?.transition

const durationOf = (card: Card) => {
  const ms = card.entry?.durationMs ?? (fadesIn(card) ? 220 : undefined)
  return ms && `${ms}ms`
}

/** The name under which the styles know the card's place. */
function placeOf(card: Card): string {
  const { stance, route, entry, front, isOpen } = card
  if (stance === 'here') return stance
  if (stance === 'behind' ? !isOpen : fadesIn(card)) return `${stance}-fade`
  const motion =
    stance === 'behind' ? front?.transition : route.kind === 'page' ? entry?.transition : route.kind
  return motion ? `${stance}-${motion}` : stance
}
