import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { localServer } from './devserver/vitePlugin.ts'
import { preloadAppCore } from './scripts/preloadAppCore.ts'
import { editionSettings } from './scripts/editionSettings.ts'
import { homePictures } from './scripts/homePictures.ts'
import { checkStyleSupport } from './scripts/checkStyleSupport.ts'
import { checkLoginPageSize } from './scripts/checkLoginPageSize.ts'
import { widgetIcons } from './scripts/widgetIcons.ts'

export default defineConfig(({ mode }) => ({
  base: './',
  // Only releases know the company's servers: what is tried and tested stays on this machine.
  envDir: mode === 'production' ? '.' : 'e2e',
  plugins: [
    // All components have `<script setup>` or `setup()`, also those of packages: the rest of Vue stays out of the login page.
    vue({ features: { optionsAPI: false } }),
    Components({ dirs: [], dts: 'src/components.d.ts', resolvers: [VantResolver()] }),
    editionSettings(),
    localServer(),
    widgetIcons(),
    homePictures(),
    preloadAppCore(),
    checkLoginPageSize(),
    checkStyleSupport(),
  ],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      '@devserver': fileURLToPath(new URL('./devserver', import.meta.url)),
    },
  },
  // What older phones get for `:is(th, td)` outweighs other rules: styles write such lists out.
  build: {
    target: 'es2020',
    chunkSizeWarningLimit: 1500,
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      // How long a busy machine takes is no fault of the release.
      checks: { bundlerTimings: false },
      output: {
        codeSplitting: {
          groups: [
            { name: 'first', tags: ['$initial'], priority: 1 },
            { name: 'common', minShareCount: 4 },
          ],
        },
      },
    },
  },
  // One by one the widgets come as in the build, and a new one does not reload the page.
  optimizeDeps: { exclude: ['vant'], include: ['axios', 'dayjs'] },
  // What tests and builds write is none of a running client's business, and the demo accounts stay on the terminal.
  server: {
    port: 5173,
    watch: { ignored: ['**/.cache/**', '**/dist/**', '**/test-results/**'] },
    // With `--host`, others can read only what the client is made of, and none of the keys that sign the apps.
    fs: { allow: ['index.html', 'src', 'node_modules'] },
  },
  clearScreen: false,
  preview: { port: 4173 },
  test: {
    environment: 'happy-dom',
    silent: 'passed-only',
    testTimeout: 20_000,
    alias: {
      // Node for Windows finds no file whose path lacks the drive.
      '/imgs': fileURLToPath(new URL('./public/imgs', import.meta.url)),
      // As browsers get it.
      axios: fileURLToPath(new URL('./node_modules/axios/dist/esm/axios.js', import.meta.url)),
    },
    include: ['src/**/*.test.ts', 'devserver/**/*.test.ts', 'scripts/**/*.test.ts'],
    // Each file has a world of its own, but the packages stay loaded: a third of the time of the usual processes.
    pool: 'vmThreads',
    globalSetup: ['src/testing/timeZone.ts'],
    setupFiles: ['src/testing/setup.ts'],
    // On a slow machine, a timer may run once the page of its test has gone.
    onUnhandledError: ({ message }) => !/^document is not defined/.test(message),
    // The widget kit imports its styles, which Node cannot read; the others are modules that it cannot link in these worlds.
    server: { deps: { inline: ['vant', 'axios', 'echarts', 'zrender'] } },
  },
}))
