/*
 * Maps file paths to the icons of a companion's space, drawn as SVG text. Back and more get a
 * translucent dark disc from onPhoto, as they may lie over any picture. The others are drawn
 * directly, in white, green or a green gradient, and the gift comes from a ready emoji sign.
 */
import { linear } from '../svg.mjs'
import { picture, rounded, sign } from './picture.mjs'

/**
 * Colour has no default here, so each caller has to name one.
 */
const stroke = (width, content, colour) =>
  `<g ${rounded} stroke="${colour}" stroke-width="${width}">${content}</g>`

/** Stands on photos and on white alike. */
const onPhoto = (size, content) =>
  picture(
    size,
    size,
    `<circle cx="${size / 2}" cy="${size / 2}" r="${size / 2}" fill="#17181a" fill-opacity=".42"/>${content}`,
  )

/**
 * Heights of the voice wave's bars, in a picture 14 high: a bar of 14 fills it, and one of 4
 * starts at y 5, so all are centred. They stand 4.7 apart from x 1; the ninth ends at 40.8 of 42,
 * so a tenth would need a wider picture.
 */
const bars = [4, 9, 14, 7, 11, 5, 12, 8, 4]

/**
 * The drawings' coordinates count from the top left of the stated size, so changing a size means
 * redrawing or scaling its content.
 */
export const companionSpace = {
  'companion/space/figma_back_button.png': onPhoto(
    36,
    stroke(2.2, '<path d="M20.3 11.5 13.8 18l6.5 6.5"/>', '#fff'),
  ),
  'companion/space/figma_more_button.png': onPhoto(
    30,
    [9, 15, 21].map((x) => `<circle cx="${x}" cy="15" r="1.7" fill="#fff"/>`).join(''),
  ),
  'companion/space/figma_message_icon.png': picture(
    22,
    22,
    `<path d="M11 2.8c5 0 8.8 3.2 8.8 7.4S16 17.6 11 17.6c-.9 0-1.8-.1-2.6-.3l-3.3 1.9c-.5.3-1-.1-.9-.6l.5-2.9C3.1 14.3 2.2 12.4 2.2 10.2 2.2 6 6 2.8 11 2.8z" fill="#fff"/><g fill="#23c562"><circle cx="7.4" cy="10.3" r="1.2"/><circle cx="11" cy="10.3" r="1.2"/><circle cx="14.6" cy="10.3" r="1.2"/></g>`,
  ),
  'companion/space/figma_order_icon.png': picture(
    22,
    22,
    `<path d="M12.6 1.9 4.3 12c-.4.5-.1 1.2.6 1.2h4.7l-1.3 6.4c-.2.8.8 1.2 1.3.6l8.3-10.3c.4-.5.1-1.2-.6-1.2h-4.6l1.2-6.2c.1-.8-.8-1.2-1.3-.6z" fill="#fff"/>`,
  ),
  'companion/space/figma_gift_button.webp': picture(40, 40, sign('1f381', 3, 3, 34)),
  'companion/space/figma_voice_play_icon.png': picture(
    20,
    20,
    `<defs>${linear('g', ['#5bd83a', '#23c562', '#1ddfb3'], 'x2="1" y2="1"')}</defs><circle cx="10" cy="10" r="9.5" fill="url(#g)"/><path d="M8 6.7c0-.7.7-1.1 1.3-.7l4.8 3.3c.5.3.5 1 0 1.4l-4.8 3.3c-.6.4-1.3 0-1.3-.7z" fill="#fff"/>`,
  ),
  'companion/space/figma_voice_wave_icon.png': picture(
    42,
    14,
    bars
      .map(
        (height, at) =>
          `<rect x="${1 + at * 4.7}" y="${(14 - height) / 2}" width="2.2" height="${height}" rx="1.1" fill="#23c562"/>`,
      )
      .join(''),
  ),
  'companion/space/figma_file_badge_icon.webp': picture(
    16,
    16,
    `<defs>${linear('g', ['#5bd83a', '#23c562', '#1ddfb3'], 'x2="1" y2="1"')}</defs><rect x=".5" y=".5" width="15" height="15" rx="4.5" fill="url(#g)"/><path d="M4.8 5.3h6.4M4.8 8h6.4M4.8 10.7h3.6" ${rounded} stroke="#fff" stroke-width="1.5"/>`,
  ),
}
