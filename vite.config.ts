import { defineConfig } from 'vite'
import { assets } from './scripts/assets_plugin.ts'

export default defineConfig({
  plugins: [assets],
  build: { target: 'es2022', outDir: 'dist/app', emptyOutDir: true },
  // It finds its database engine beside its own file.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
})
