/*
 * Draws a picture with a title, a text and room for an action below them. Everything comes in
 * through the props, so it can stand in a page or in part of one. Inside the drawing, the figure
 * and the shapes on its head share one translated group, so they have to be moved together.
 */
import type { ComponentChild } from 'preact'
import { CompanionFigure } from '../../../lib_base/widgets/state/companion_figure'
import css from './coming_later_view.module.css'

interface ComingLaterViewProps {
  readonly title: string
  readonly text: string
  /**
   * Comes last, under the text; ComingLaterPage puts its return button here, or false when there
   * is none.
   */
  readonly children?: ComponentChild
}

/** Says that something isn't built yet. */
export const ComingLaterView = ({ title, text, children }: ComingLaterViewProps) => (
  <section class={css.view} data-key="coming_later">
    <svg class={css.picture} viewBox="0 0 180 140" aria-hidden="true">
      <ellipse cx="92" cy="127" rx="62" ry="6" fill="#2d3436" opacity="0.06" />
      <path d="M34 74v48M92 74v48" stroke="#c9d2d8" stroke-width="6" stroke-linecap="round" />
      <rect x="20" y="58" width="88" height="30" rx="8" fill="#ffcf5c" />
      <path d="M34 88l15-30h15L49 88zM64 88l15-30h15L79 88z" fill="#f2a51f" />
      <g transform="translate(118 92)">
        <CompanionFigure mood="glad" />
        <path d="M-27-21a27 25 0 0 1 54 0z" fill="#ffb938" />
        <path d="M-6-44h12v18H-6z" fill="#ffd98a" />
        <path d="M-34-20h68" stroke="#f2a51f" stroke-width="6" stroke-linecap="round" />
      </g>
    </svg>
    <h1 class={css.title}>{title}</h1>
    <p class={css.text}>{text}</p>
    {children}
  </section>
)
