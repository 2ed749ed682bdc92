import type { SkillCompanionListRouteArgs } from './skill_companion_list_route_args'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/home/skill-companions': (args: SkillCompanionListRouteArgs) => void
  }
}
