import { buildApp, buildSandbox } from '../../scripts/bundle.mjs'

/** The journeys run against what users get. */
export default async function build() {
  await Promise.all([buildApp(), buildSandbox()])
}
