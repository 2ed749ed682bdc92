import { run } from './run.mjs'

await run({ port: Number(process.env.PORT || 5173), hot: true })
