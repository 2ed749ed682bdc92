import { definePage } from '../../lib_base/routers/page_entry'

export const startupPage = definePage({ view: () => <main data-key="startup_page">陪玩</main> })
