import { definePage } from '../../lib_base/routers/page_entry'

export const comingLaterPage = definePage({
  view: ({ route }) => <main>这个页面还在建设中：{route.name}</main>,
})
