import type { Rolldown } from 'vite'

type Splitting = Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>
type Group = NonNullable<Splitting['groups']>[number]
type NameOf = Exclude<Group['name'], string>

/** One file for some modules and all that they import. Of several kinds, only what every kind imports. */
const together = (name: string, ...kinds: readonly RegExp[]): Group => {
  const nameOf: NameOf = (id, graph) => {
    const users = new Set([id])
    for (const each of users)
      for (const importer of graph.getModuleInfo(each)?.importers ?? []) users.add(importer)
    return kinds.every((kind) => [...users].some((each) => kind.test(each))) ? name : null
  }
  return { name: nameOf, debugName: name }
}

/** Small views of nearly every page, the first form's too. Elsewhere they would bring along what big pages share. */
const pieces =
  /\/(controller\/(countdown|text)|widgets\/(basic|dialog|state|text_field|wheel)|common\/(bars\/common_app|icons|sheets))/

/** What the home loads once its own pictures are there. */
const ahead =
  /\/(home_(order_tab|party_queue|profile_tab)_view|(invite_order_hall|conversation_list|chat_detail|call_session|companion_space|order_confirm)_page)\.tsx$/

/**
 * Each file is a request, and a browser sends few at a time to a plain host. Left to itself the bundler makes a file
 * of everything that the same pages share, which was eighty of them on the way to the home.
 */
export const codeSplitting: Splitting = {
  groups: [
    { ...together('start', /\/src\/main\.tsx$/), priority: 3 },
    {
      ...together('session', /\/(im_session_service|home_page)\.tsx?$/, /_(session_service|services)\.ts$/),
      priority: 2,
    },
    { ...together('services', /_services\.ts$/), priority: 2 },
    { name: 'pieces', test: pieces, minShareCount: 3, priority: 2 },
    // Chats, rooms and their lists share it, in too many ways to be left to the bundler.
    { ...together('emoji', /\/common\/emoji\/app_emoji_\w+\.tsx$/), priority: 1 },
    // Who signs in for the first time needs none of what other forms share.
    { ...together('login', /\/(auth|mobile_login)_page\.tsx$/), priority: 1 },
    { ...together('home', /\/home_page\.tsx$/), priority: 1 },
    // Messages, kits and the first form are needed early, and must not wait for what the home loads ahead.
    { ...together('messages', /_im_sdk\.ts$/), priority: 1 },
    { ...together('kits', /_kits\.ts$/), priority: 1 },
    { ...together('setup', /profile_setup_page\.tsx$/), priority: 1 },
    { ...together('ahead', ahead), priority: 1 },
    { name: 'shared', minShareCount: 2, entriesAware: true, entriesAwareMergeThreshold: 6_000 },
  ],
}
