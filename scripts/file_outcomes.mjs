import { writeFileSync } from 'node:fs'
import { relative } from 'node:path'

/** A reporter for vitest that leaves in its output file how each test file ended. */
export default class FileOutcomes {
  onInit({ config }) {
    this.config = config
  }

  onTestRunStart(specifications) {
    this.chosen = specifications.map(({ moduleId }) => moduleId)
  }

  onTestRunEnd(modules, errors) {
    const files = modules.map((module) => {
      const count = { passed: 0, failed: 0, skipped: 0, pending: 0 }
      for (const test of module.children.allTests()) count[test.result().state]++
      // Its process may have died, or never begun.
      const failed = count.failed + count.pending
      const isWell =
        ['passed', 'skipped'].includes(module.state()) &&
        !errors.some((error) => error.VITEST_TEST_PATH === module.moduleId)
      // What couldn't even load fails with no test of its own.
      return [
        module.relativeModuleId,
        { passed: count.passed, failed: failed || (isWell ? 0 : 1), skipped: count.skipped },
      ]
    })
    // On a busy machine a thread may not start in time, and then its file isn't among them.
    const unseen = this.chosen
      .filter((id) => !modules.some(({ moduleId }) => moduleId === id))
      .map((id) => [relative(this.config.root, id), { passed: 0, failed: 1, skipped: 0 }])
    writeFileSync(this.config.outputFile, JSON.stringify([...files, ...unseen]))
  }
}
