/*
 * Maps one example screenshot to a certificate drawn for rank-4, 295 wide.
 */
import { certificate } from '../levels.mjs'

export const companionSkill = {
  'companion/skill_intro/level_screenshot_example.webp': {
    width: 295,
    svg: certificate({ id: 'rank-4', name: '大师' }),
  },
}
