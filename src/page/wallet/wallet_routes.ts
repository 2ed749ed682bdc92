import type { NamedPageEntry } from '../../lib_base/routers/open_page'

export const routes: readonly NamedPageEntry[] = [
  {
    name: '/wallet/diamond',
    load: async () => (await import('./diamond/diamond_wallet_page')).diamondWalletPage,
  },
  {
    name: '/wallet/diamond/records',
    load: async () => (await import('./records/diamond_record_page')).diamondRecordPage,
  },
  {
    name: '/wallet/income',
    load: async () => (await import('./income/income_wallet_page')).incomeWalletPage,
  },
  {
    name: '/wallet/withdraw',
    load: async () => (await import('./withdraw/withdraw_page')).withdrawPage,
  },
  {
    name: '/wallet/income/records',
    load: async () => (await import('./records/income_record_page')).incomeRecordPage,
  },
  {
    name: '/wallet/withdraw/records',
    load: async () => (await import('./records/income_record_page')).withdrawRecordPage,
  },
]
