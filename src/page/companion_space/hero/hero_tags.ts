import type { CompanionSpaceUserSummary } from '../../../model/companion_space/companion_space_profile_resp'

const colours = ['#ffb500', '#23c562', '#2fdaff', '#ff81db']
const zodiacColour = '#36c8e8'

/** What stands beside the member level, each in its colour. */
export function heroTags({ zodiac, city }: CompanionSpaceUserSummary, isBlocked: boolean) {
  return [zodiac, city || '未知城市', isBlocked ? '已拉黑' : '']
    .filter((text) => text !== '')
    .map((text, at) => ({ text, colour: text === zodiac ? zodiacColour : colours[at % colours.length] }))
}
