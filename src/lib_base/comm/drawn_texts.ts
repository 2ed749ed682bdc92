import { options } from 'preact'
import { easilyDrawn } from '../util/characters'

/** Draws all texts by `easilyDrawn`. The renderer tells of every node; one without a type is a text. */
export function drawTextsEasily(): void {
  const next = options.vnode
  options.vnode = (node) => {
    const drawn = node as { type: unknown; props: unknown }
    if (drawn.type === null && typeof drawn.props === 'string') drawn.props = easilyDrawn(drawn.props)
    next?.(node)
  }
}
