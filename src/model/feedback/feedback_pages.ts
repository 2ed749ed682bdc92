import type { FeedbackSubmitResp } from './feedback_submit'

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    /** Gives what the back end answers, once it has been sent. */
    '/feedback': () => FeedbackSubmitResp
  }
}
