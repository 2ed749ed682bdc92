import { run } from './run.mjs'

await run({ port: Number(process.env.PORT || 8080), hot: false })
