import { type OpenPageOptions, openPage } from './open_page'

/** Opens a web page inside the app, under a title of ours. Settles when the user has closed it. */
export const openWebPage = (url: string, title: string, options?: OpenPageOptions): Promise<void> =>
  openPage('/webViewPage', { url, title, fallbackTitle: title, preferPageTitle: false }, options)
