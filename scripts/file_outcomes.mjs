import { writeFileSync } from 'node:fs'

/** A reporter for vitest that leaves in its output file how each test file ended. */
export default class FileOutcomes {
  onInit({ config }) {
    this.outputFile = config.outputFile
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
    writeFileSync(this.outputFile, JSON.stringify(files))
  }
}
