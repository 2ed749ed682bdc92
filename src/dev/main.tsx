/*
 * Starts the development page, which shows the samples of all `*.samples.tsx` files in the app's
 * own frame. It collects the groups, registers their pages next to its own, opens '/samples' and
 * then renders. It also puts a handle on `window` by which scripts can open a sample by name.
 */
import { render } from 'preact'
import { BaseApp } from '../lib_base/base_app'
import type { SampleGroup } from '../lib_base/comm/sample'
import { BaseRouters } from '../lib_base/routers/base_routers'
import { appNavigator } from '../lib_base/routers/navigator'
import { definePage } from '../lib_base/routers/page_entry'
import { BrowserBackStack } from '../platform/history/back_stack'
import { SamplesPage } from './samples_page'

/**
 * Eager, so the groups are there at once and the routes below can be built without waiting.
 */
const found = import.meta.glob<{ samples: SampleGroup }>('../**/*.samples.tsx', { eager: true })
const groups = Object.values(found).map((file) => file.samples)

// Must come before `replaceAll`, which looks for '/samples' by its name.
BaseRouters.getPages.push(
  { name: '/samples', load: async () => definePage({ view: () => <SamplesPage groups={groups} /> }) },
  ...groups.flatMap((group) => group.pages ?? []),
)
appNavigator.useBackStack(new BrowserBackStack(window))
appNavigator.replaceAll('/samples')
const root = document.getElementById('app')
// ?dark shows the dark theme, which the app has and never shows.
const themeMode = new URLSearchParams(location.search).has('dark') ? 'dark' : 'light'
if (root) render(<BaseApp themeMode={themeMode} />, root)

// For scripts that take pictures or drive the page: window.samples.open('提示框').
const all = groups.flatMap((group) => group.samples)
Object.assign(window, {
  samples: {
    navigator: appNavigator,
    // Takes the first sample of that name in any group. An unknown name, or a sample that has only
    // a view, does nothing.
    open: (name: string) => void all.find((each) => each.name === name)?.open?.(),
  },
})
