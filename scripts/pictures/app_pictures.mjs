import { chat } from './app/chat.mjs'
import { chatButtons } from './app/chat_buttons.mjs'
import { companionSkill } from './app/companion_skill.mjs'
import { companionSpace } from './app/companion_space.mjs'
import { emojiSet } from './app/emoji_set.mjs'
import { home } from './app/home.mjs'
import { leaderboards } from './app/leaderboards.mjs'
import { liveRoom } from './app/live_room.mjs'
import { memberLevel } from './app/member_level.mjs'
import { mine } from './app/mine.mjs'
import { onboarding } from './app/onboarding.mjs'
import { orders } from './app/orders.mjs'
import { profileSetup } from './app/profile_setup.mjs'
import { settings } from './app/settings.mjs'
import { tabs } from './app/tabs.mjs'
import { wallet } from './app/wallet.mjs'

/** Small pictures lose nothing, large ones what nobody sees. */
const optionsOf = (width) =>
  width > 200 ? { width: width * 3, quality: 0.85 } : { width: width * 4, quality: width > 50 ? 0.9 : 1 }

/** The app's own pictures: [path, how to draw it, its width and quality]. */
export const appPictures = () =>
  Object.entries({
    ...tabs,
    ...chatButtons,
    ...home,
    ...chat,
    ...profileSetup,
    ...companionSkill,
    ...companionSpace,
    ...mine,
    ...onboarding,
    ...orders,
    ...wallet,
    ...settings,
    ...memberLevel,
    ...leaderboards,
    ...liveRoom,
    ...Object.fromEntries(emojiSet()),
  }).map(([path, { svg, width }]) => [`src/assets/${path}`, () => svg, optionsOf(width)])
