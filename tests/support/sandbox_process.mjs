import { loadSandbox } from '../../scripts/sandbox_code.mjs'

// A sandbox in a process of its own, for tests that kill it. Says its port once it listens.
const { serve } = await loadSandbox()
const { port } = await serve({ app: (_, response) => response.end(), folder: process.argv[2] })
console.log(port)
