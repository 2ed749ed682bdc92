import { linear } from '../svg.mjs'
import { picture, rounded } from './picture.mjs'

/**
 * Both drawings name their gradient "g" and refer to it by url(#g), so the two belong in separate
 * SVG documents.
 */
export const chat = {
  // For who has no avatar yet.
  'chat/figma_self_avatar.webp': picture(
    40,
    40,
    `<defs>${linear('g', ['#6be08f', '#12a150'])}</defs><rect width="40" height="40" fill="url(#g)"/>
<circle cx="20" cy="16" r="7" fill="#fff"/><path d="M5 42c1-11 7-16 15-16s14 5 15 16Z" fill="#fff"/>
<g ${rounded} stroke="#12a150" stroke-width="1.3"><path d="M17.5 15.4v.1M22.5 15.4v.1M17.6 18.4c1.4 1.4 3.4 1.4 4.8 0"/></g>`,
  ),
  // For a picture that can't be had any more.
  'chat/figma_chat_photo.webp': picture(
    150,
    200,
    `<defs>${linear('g', ['#eef1f5', '#dfe5ec'])}</defs><rect width="150" height="200" fill="url(#g)"/>
<g ${rounded} stroke="#a9b4c2" stroke-width="4" transform="translate(75 100)"><rect x="-27" y="-21" width="54" height="42" rx="8"/><circle cx="-11" cy="-7" r="4.5"/><path d="m-25 14 15-13 10 8 10-11 15 14"/></g>`,
  ),
}
