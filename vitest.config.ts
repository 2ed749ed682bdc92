import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'

/** Only for what hangs: a busy machine may take its time. */
const patient = { testTimeout: 600_000, hookTimeout: 600_000, expect: { poll: { timeout: 60_000 } } }

const inBrowser = {
  ...patient,
  // Files share a process, with the back end's code and a browser.
  isolate: false,
  globalSetup: 'tests/support/setup.ts',
}

/** A container often names all cores of its machine, but may use only a few. */
const cores = Math.min(availableParallelism(), 8)

export default defineConfig({
  test: {
    silent: 'passed-only',
    // A journey has windows that want a core, too, but waits much of the time.
    maxWorkers: Math.round(cores * 0.75),
    projects: [
      {
        test: {
          name: 'units',
          // Half the work of processes.
          pool: 'threads',
          ...patient,
          include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
          setupFiles: ['src/lib_base/testing/leak_check.ts', 'src/lib_base/testing/toasts.ts'],
          css: { modules: { classNameStrategy: 'non-scoped' } },
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          ...inBrowser,
        },
      },
      // The same app in the engines of other browsers.
      { test: { name: 'main_road', include: ['tests/**/*.browser.ts'], ...inBrowser } },
      // What people type into a terminal, on a fresh clone.
      { test: { name: 'commands', include: ['tests/**/*.command.ts'], ...patient } },
      // Random walks of people whose phones are all in this process. A few run with the units, many with the measures.
      {
        test: {
          name: 'walks',
          pool: 'threads',
          ...patient,
          include: ['tests/**/*.walk.ts'],
          setupFiles: 'tests/walks/quiet_log.ts',
        },
      },
      // Throw-away walks through the app, for people to look at.
      {
        test: {
          name: 'looks',
          include: ['.test/**/*.look.ts', 'tests/**/*.look.ts'],
          ...inBrowser,
        },
      },
      // Figures for people to read, which need a quiet machine.
      { test: { name: 'measures', include: ['tests/**/*.measure.ts'], ...inBrowser } },
    ],
  },
})
