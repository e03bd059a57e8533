import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { serviceWorker } from './scripts/serviceWorker.ts'

const path = (name: string) => fileURLToPath(new URL(name, import.meta.url))

const practiceServer = process.env.PRACTICE_SERVER ?? 'http://localhost:8080'

/** How long the build's plugins take means nothing to somebody who starts the app. */
const checks = { bundlerTimings: false }

/** The icons come with the app. Their other source, elsewhere on the network, is for browsers that are too old for it. */
const ownIcons = {
  name: 'own-icons',
  enforce: 'pre' as const,
  transform: (code: string, id: string) =>
    id.includes('/vant/') && id.endsWith('.css') ? code.replace(/,\s*url\(["']?(https?:)?\/\/[^)]*\)\s*format\("woff"\)/, '') : undefined,
}

export default defineConfig({
  // Relative addresses let the app be served from any folder.
  base: './',
  plugins: [vue(), ownIcons, serviceWorker(path('src/sw.js'))],
  resolve: { alias: { '@': path('src') } },
  // The database's module finds its .wasm file by its own address, which bundling ahead would move.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es', rolldownOptions: { checks } },
  build: {
    rolldownOptions: {
      checks,
      output: {
        // One file for the launch and one for what the other pages are made of: on a slow line many small ones take far longer.
        codeSplitting: { groups: [{ name: 'launch', tags: ['$initial'] }, { name: 'pages', test: /src\/pages\.ts$/ }] },
        // A region's forms are told by their file's name, so that the benchmark sees when one loads at launch.
        chunkFileNames: ({ moduleIds }) =>
          `assets/${moduleIds.some((id) => /reportModel\/\d{6}/.test(id)) ? 'form-' : ''}[name]-[hash].js`,
      },
    },
  },
  server: {
    // While developing, requests go to a practice server started with `npm run server`.
    proxy: Object.fromEntries(['/hqlx', '/files', '/practice'].map((path) => [path, practiceServer])),
  },
  test: {
    // Many tests let something fail, and what the app then logs matters only when they fail too.
    silent: 'passed-only',
    // What a failed test leaves is taken before the file's own hooks close its phones. A project can't say this for itself.
    sequence: { hooks: 'list' },
    projects: [
      {
        extends: true,
        test: {
          name: 'rules',
          environment: 'node',
          include: ['src/**/*.test.ts', 'server/**/*.test.ts'],
          sequence: { groupOrder: 0 },
          // Some take a second, and several on a busy machine. So do the hooks that make a database or a day's work anew.
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: ['tests/build.ts'],
          setupFiles: ['tests/failures.ts'],
          maxWorkers: Math.min(4, availableParallelism()),
          sequence: { groupOrder: 1 },
          testTimeout: 180_000,
          hookTimeout: 120_000,
          // A busy machine needs longer than the second that is given otherwise.
          expect: { poll: { timeout: 15_000 } },
        },
      },
    ],
  },
})
