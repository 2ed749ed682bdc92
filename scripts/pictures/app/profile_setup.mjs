/*
 * Draws the icons and the portraits for choosing a gender in the profile setup. Icons share a
 * frame that defines the gradient `g`, which their content may use by name; portraits place a
 * figure in a disc, at full strength or faded.
 */
import { figure } from '../people/figure.mjs'
import { linear } from '../svg.mjs'
import { picture, rounded, sign } from './picture.mjs'

/**
 * The gradient is measured on the picture's grid and not on each shape's own box. Separate parts,
 * such as the head and body of `person`, thus share one run of colour instead of each starting
 * afresh.
 */
const icon = (content) =>
  picture(
    24,
    24,
    `<defs>${linear('g', ['#5bd83a', '#23c562', '#1ddfb3'], 'gradientUnits="userSpaceOnUse" x1="3" y1="2" x2="21" y2="22"')}</defs>${content}`,
  )

const person =
  '<circle cx="12" cy="7.8" r="4.3"/><path d="M12 14.2c4.5 0 7.8 2 8.4 5.1.1.9-.4 1.5-1.3 1.5H4.9c-.9 0-1.4-.6-1.3-1.5.6-3.1 3.9-5.1 8.4-5.1z"/>'

/**
 * The onboarding examples are built on this look too, so a change here shows in those portraits as
 * well.
 */
export const girl = {
  isFemale: true,
  skin: '#ffe6d8',
  hair: '#54382f',
  eyes: '#8a5a3c',
  hairstyle: 'waves',
  mouth: 'smile',
  outfit: 'knit',
  colours: ['#fff4f6', '#ff5c8a'],
  wears: ['clip'],
}
const boy = {
  isFemale: false,
  skin: '#ffdcca',
  hair: '#33262f',
  eyes: '#6b4636',
  hairstyle: 'fluffy',
  mouth: 'smile',
  outfit: 'hoodie',
  colours: ['#f4f8ff', '#4d8df5'],
  wears: [],
}

/** A woman or a man in a disc. The one that isn't chosen has soft colours. */
const gender = (look, colours, isSoft) =>
  picture(
    96,
    96,
    `<defs>${linear('g', colours, 'x2="0" y2="1"')}<clipPath id="disc"><circle cx="48" cy="48" r="47"/></clipPath></defs>
<circle cx="48" cy="48" r="47" fill="url(#g)"/><g clip-path="url(#disc)"><g opacity="${isSoft ? 0.78 : 1}"><g transform="translate(48 49) scale(.235)">${figure(look)}</g></g></g>`,
  )

/**
 * The file names don't follow one pattern: `male_icon` is the soft, unselected one, but
 * `female_icon` is the selected one. The third argument decides, and leaving it out means full
 * colour.
 */
export const profileSetup = {
  'auth/profile_setup/person_icon.png': icon(`<g fill="url(#g)">${person}</g>`),
  'auth/profile_setup/birthday_icon.png': icon(sign('1f382', 0, 0, 24)),
  'auth/profile_setup/nickname_field_icon.png': icon(
    `<g fill="url(#g)"><rect x="2.5" y="4.5" width="19" height="15" rx="4"/></g><g fill="#fff"><circle cx="8.3" cy="10.2" r="2.1"/><path d="M4.9 15.6c.3-1.7 1.6-2.5 3.4-2.5s3.1.8 3.4 2.5z"/></g><path d="M14.3 10h4M14.3 14h2.6" ${rounded} stroke="#fff" stroke-width="1.7"/>`,
  ),
  'auth/profile_setup/nickname_refresh_icon.png': icon(
    `<path d="M19.2 9.6A7.7 7.7 0 0 0 5.6 7.7M4.8 14.4a7.7 7.7 0 0 0 13.6 1.9M5.2 3.7v4.2h4.2M18.8 20.3v-4.2h-4.2" ${rounded} stroke="url(#g)" stroke-width="2.1"/>`,
  ),
  'auth/profile_setup/male_selected_icon.webp': gender(boy, ['#dcebff', '#7fb2ff']),
  'auth/profile_setup/male_icon.webp': gender(boy, ['#f3f8ff', '#d6e7ff'], true),
  'auth/profile_setup/female_icon.webp': gender(girl, ['#ffe3ec', '#ff9dba']),
  'auth/profile_setup/female_unselected_icon.webp': gender(girl, ['#fff4f8', '#ffdbe6'], true),
}
