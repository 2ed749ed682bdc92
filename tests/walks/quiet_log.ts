import { beforeEach, vi } from 'vitest'

/** What the app logs on many walks would bury what these tell. */
beforeEach(() => {
  for (const method of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockReturnValue()
})
