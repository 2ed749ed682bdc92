export interface CustomerServiceSource {
  /** The page that asks for help. */
  readonly source: string
  readonly orderId: string
  readonly refundId: string
}

declare module '../../lib_base/routers/open_page' {
  interface NamedPages {
    '/settings': () => void
    '/settings/account-security': () => void
    '/settings/notification-settings': () => void
    '/settings/blacklist': () => void
    '/settings/about-us': () => void
    /** From an order, the page knows what it is about. */
    '/settings/customer-service': (args?: CustomerServiceSource) => void
    '/settings/youth-mode': () => void
    '/settings/real-name-auth': () => void
  }
}
