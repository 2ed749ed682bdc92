/*
 * Draws the pictures of the settings pages, mostly by reusing the line style of the profile menu
 * and the cat of the onboarding. The login signs are the exception: they are read from SVG files
 * on disk and wrapped in a picture. Because the exported object is built on import, those files
 * are read at that moment, and one that is missing makes the import itself fail.
 */
import { readFileSync } from 'node:fs'
import { linear } from '../svg.mjs'
import { line, small } from './mine.mjs'
import { catAt } from './onboarding.mjs'
import { picture, sign } from './picture.mjs'

/** Lines over a softly filled body, as in the companion's menu. */
const drawings = {
  figma_icon_account_security: [
    '<path d="m12 2.8 7.8 2.9v5.6c0 4.9-3.2 8-7.8 9.9-4.6-1.9-7.8-5-7.8-9.9V5.7z"/>',
    '<path d="M9.9 10.5h4.2a1.4 1.4 0 0 1 1.4 1.4v2.2a1.4 1.4 0 0 1-1.4 1.4H9.9a1.4 1.4 0 0 1-1.4-1.4v-2.2a1.4 1.4 0 0 1 1.4-1.4zM10 10.3V9a2 2 0 0 1 4 0v1.3"/>',
  ],
  figma_icon_notification: [
    '<path d="M12 3a6.2 6.2 0 0 1 6.2 6.2c0 5 2.3 6 2.3 7.6h-17c0-1.6 2.3-2.6 2.3-7.6A6.2 6.2 0 0 1 12 3z"/>',
    '<path d="M9.6 20.2a2.8 2.8 0 0 0 4.8 0"/>',
  ],
  figma_icon_blacklist: [
    '<circle cx="10" cy="7.5" r="4"/><path d="M3 20c.4-4 3.2-6.2 7-6.2s6.6 2.2 7 6.2z"/>',
    '<circle cx="17.8" cy="16.8" r="3.9" fill="#f5f8fa"/><path d="m15.1 19.5 5.4-5.4"/>',
  ],
  figma_icon_about_us: ['<circle cx="12" cy="12" r="9"/>', '<path d="M12 11.2v5M12 7.7h.01"/>'],
  icon_user_agreement: [
    '<path d="M6 3h8.5L19 7.5V21H6z"/>',
    '<path d="M14.3 3.2V7.7H18.8M9.3 12.5h6.4M9.3 16.5h6.4"/>',
  ],
  icon_privacy_policy: [
    '<path d="m12 2.8 7.8 2.9v5.6c0 4.9-3.2 8-7.8 9.9-4.6-1.9-7.8-5-7.8-9.9V5.7z"/>',
    '<circle cx="12" cy="9.8" r="2.1"/><path d="M8.3 16c.5-2 1.8-2.9 3.7-2.9s3.2.9 3.7 2.9"/>',
  ],
  icon_version_update: [
    '<rect x="5.5" y="2.8" width="13" height="18.4" rx="3"/>',
    '<path d="M12 7.5v7M9.2 11.9l2.8 2.8 2.8-2.8M10.5 18.1h3"/>',
  ],
  'account_security/figma_phone_icon': [
    '<rect x="6" y="2.8" width="12" height="18.4" rx="3"/>',
    '<path d="M10.8 18h2.4M10.5 5.8h3"/>',
  ],
  'account_security/figma_logoff_icon': [
    '<circle cx="10" cy="7.5" r="4"/><path d="M3 20c.4-4 3.2-6.2 7-6.2s6.6 2.2 7 6.2z"/>',
    '<circle cx="17.8" cy="16.8" r="3.9" fill="#f5f8fa"/><path d="m16.3 15.3 3 3M19.3 15.3l-3 3"/>',
  ],
}

/** The sign of another platform as the login page has it. */
const login = (name) => {
  // The path is relative to the folder that the process was started in, not to this module. Inside
  // this function `sign` is the file's text and hides the imported `sign`.
  const sign = readFileSync(`src/assets/auth/${name}_login_icon.svg`, 'utf8')
  // The file's markup becomes an SVG nested in the picture's own, and the size of 26 is put into
  // its first tag. Just the first `<svg ` is replaced. That tag must not have a width or height
  // already, since an attribute given twice is an XML error.
  return picture(26, 26, sign.trim().replace('<svg ', '<svg width="26" height="26" '))
}

const apple =
  '<circle cx="22" cy="22" r="22" fill="#17181a"/><path fill="#fff" d="M22.4 14.3c-.2-2.6 2-5.1 4.7-5.4.3 2.8-2 5.4-4.7 5.4zM30 23.5c0-2.4 1.3-4 2.6-4.8-1.3-1.9-3.3-2.7-5.1-2.7-2.1 0-3.3 1.2-5.1 1.2S19.1 16 17.2 16c-3 0-6.1 2.6-6.1 7.3 0 4.8 3.3 10.7 6.3 10.7 1.8 0 2.7-1.2 4.8-1.2s2.9 1.2 4.8 1.2c2.4 0 4.4-3.3 5.4-6-1.6-.8-2.4-2.5-2.4-4.5z"/>'

/**
 * Used twice, for the rim and for the face within it. The face is shrunk to .84 around 78, 77, the
 * middle of a shape that runs from y 20 to 134, so the rim shows on all sides: the top moves to
 * about 29 and the tip to about 125.
 */
const shield = 'M78 20c14 10 30 14 46 14v38c0 30 -18 50 -46 62c-28 -12 -46 -32 -46 -62v-38c16 0 32 -4 46 -14z'

/**
 * A name in `drawings` may hold a slash, as `account_security/figma_phone_icon` does, and then its
 * picture goes into that folder below `settings`. The login signs are written to the same folder.
 */
export const settings = {
  ...Object.fromEntries(
    Object.entries(drawings).map(([name, drawing]) => [`settings/${name}.svg`, line(drawing)]),
  ),
  'settings/customer_service_mascot.webp': picture(
    240,
    240,
    catAt(120, 126, 0.86, [
      ['1f4ac', 4, 150, 56, -10],
      ['1f49a', 194, 26, 34, 12],
      ['2728', 22, 26, 32, -8],
    ]),
  ),
  'settings/figma_icon_chevron_right.svg': small(20, 'M8 5.5 12.5 10 8 14.5', '#b4bcc5', 1.8),
  ...Object.fromEntries(
    ['wechat', 'qq', 'douyin'].map((name) => [
      `settings/account_security/figma_${name}_icon.svg`,
      login(name),
    ]),
  ),
  'auth/apple_login_icon.png': picture(44, 44, apple),
  'settings/real_name_auth_shield.webp': picture(
    156,
    156,
    `<defs>${linear('rim', ['#8af0b4', '#1fbf5f'])}${linear('face', ['#3fdc85', '#17ad55'])}</defs>
<ellipse cx="78" cy="142" rx="42" ry="6" fill="#d9f7e4"/>
<path d="${shield}" fill="url(#rim)"/>
<path d="${shield}" fill="url(#face)" transform="translate(78 77) scale(.84) translate(-78 -77)"/>
<path d="M78 33q15 10 32 11v26c0 22 -12 36 -32 46z" fill="#fff" opacity=".13"/>
<circle cx="78" cy="62" r="12" fill="#fff"/><path d="M56 98c0 -14 9 -20 22 -20s22 6 22 20q0 3 -3 3h-38q-3 0 -3 -3z" fill="#fff"/>
${sign('2728', 12, 30, 24, -8)}${sign('2728', 128, 40, 16, 10)}`,
  ),
}
