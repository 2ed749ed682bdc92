import type { Rolldown } from 'vite'

type Splitting = Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>
type Group = NonNullable<Splitting['groups']>[number]
type NameOf = Exclude<Group['name'], string>

/** One file for some modules and all that they import. */
const together = (name: string, modules: RegExp): Group => {
  const nameOf: NameOf = (id, graph) => {
    const needs = new Set([id])
    for (const each of needs) {
      if (modules.test(each)) return name
      for (const importer of graph.getModuleInfo(each)?.importers ?? []) needs.add(importer)
    }
    return null
  }
  return { name: nameOf, debugName: name }
}

/** Small views of nearly every page, the first form's too. Elsewhere they would bring along what big pages share. */
const pieces =
  /\/(controller\/(countdown|text)|widgets\/(basic|dialog|state|text_field|wheel)|common\/(bars\/common_app|icons|sheets))/

/**
 * Each file is a request, and a browser sends few at a time to a plain host. Left to itself the bundler makes a file
 * of everything that the same pages share, which was eighty of them on the way to the home.
 */
export const codeSplitting: Splitting = {
  groups: [
    { ...together('start', /\/src\/main\.tsx$/), priority: 3 },
    { ...together('services', /_services\.ts$/), priority: 2 },
    { name: 'pieces', test: pieces, minShareCount: 3, priority: 2 },
    // Chats, rooms and their lists share it, in too many ways to be left to the bundler.
    { ...together('emoji', /\/common\/emoji\/app_emoji_\w+\.tsx$/), priority: 1 },
    // Who signs in for the first time needs none of what other forms share.
    { ...together('login', /\/(auth|mobile_login)_page\.tsx$/), priority: 1 },
    { ...together('home', /\/home_page\.tsx$/), priority: 1 },
    { name: 'shared', minShareCount: 2, entriesAware: true, entriesAwareMergeThreshold: 6_000 },
  ],
}
