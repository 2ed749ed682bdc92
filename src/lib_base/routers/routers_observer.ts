import { logger } from '../log/x_log'
import type { NavigatorObserver } from './navigator'

/** Writes the pages that come and go into the log. */
export const routersObserver: NavigatorObserver = {
  pushed(route) {
    if (route.kind === 'page') logger.info(`GOING TO ROUTE ${route.name}`)
  },
  popped(route) {
    if (route.kind === 'page') logger.info(`CLOSE TO ROUTE ${route.name}`)
  },
  removed(route) {
    logger.info(`REMOVING ROUTE ${route.name}`)
  },
  replaced(old, opened) {
    logger.info(`REPLACE ROUTE ${old.name}`)
    logger.info(`NEW ROUTE ${opened.name}`)
  },
}
