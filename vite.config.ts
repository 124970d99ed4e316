import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { localServer } from './devserver/vitePlugin.ts'
import { preloadFullApp } from './scripts/preloadFullApp.ts'
import { editionSettings } from './scripts/editionSettings.ts'
import { homePictures } from './scripts/homePictures.ts'
import { checkStyleSupport } from './scripts/checkStyleSupport.ts'
import { checkLoginPageSize } from './scripts/checkLoginPageSize.ts'
import { widgetIcons } from './scripts/widgetIcons.ts'

export default defineConfig(({ mode }) => ({
  base: './',
  // Only production builds read the settings for the real servers. Development and tests use the local server.
  envDir: mode === 'production' ? '.' : 'e2e',
  plugins: [
    // No component uses the options API, not even in packages. Leaving it out makes the login page smaller.
    vue({ features: { optionsAPI: false } }),
    Components({ dirs: [], dts: 'src/components.d.ts', resolvers: [VantResolver()] }),
    editionSettings(),
    localServer(),
    widgetIcons(),
    homePictures(),
    preloadFullApp(),
    checkLoginPageSize(),
    checkStyleSupport(),
  ],
  resolve: {
    alias: {
      '@': fileURLToPath(new URL('./src', import.meta.url)),
      '@devserver': fileURLToPath(new URL('./devserver', import.meta.url)),
    },
  },
  // Don't use selectors like `:is(th, td)` in styles. The build converts them for older phones, with a higher
  // specificity.
  build: {
    target: 'es2020',
    chunkSizeWarningLimit: 1500,
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      // Disables warnings about slow builds, because they depend on the machine.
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
  // Vant isn't pre-bundled. Its widgets load one by one as in the build, and using a new one doesn't reload the page.
  optimizeDeps: { exclude: ['vant'], include: ['axios', 'dayjs'] },
  // The dev server ignores files that tests and builds write.
  server: {
    port: 5173,
    watch: { ignored: ['**/.cache/**', '**/dist/**', '**/test-results/**'] },
    // With `--host`, other devices can read only the files of the app, and not the keys that sign the apps.
    fs: { allow: ['index.html', 'src', 'node_modules'] },
  },
  // Keeps the demo accounts visible in the terminal.
  clearScreen: false,
  preview: { port: 4173 },
  test: {
    environment: 'happy-dom',
    silent: 'passed-only',
    testTimeout: 20_000,
    alias: {
      // On Windows, Node doesn't find files whose path has no drive letter.
      '/imgs': fileURLToPath(new URL('./public/imgs', import.meta.url)),
      // The build for browsers instead of the one for Node.
      axios: fileURLToPath(new URL('./node_modules/axios/dist/esm/axios.js', import.meta.url)),
    },
    include: ['src/**/*.test.ts', 'devserver/**/*.test.ts', 'scripts/**/*.test.ts'],
    // Runs each test file in its own VM context, but keeps the packages loaded. Separate processes take three times as
    // long.
    pool: 'vmThreads',
    globalSetup: ['src/testing/timeZone.ts'],
    setupFiles: ['src/testing/setup.ts'],
    // On a slow machine, a timer may fire after its test environment has been removed.
    onUnhandledError: ({ message }) => !/^document is not defined/.test(message),
    // Vant imports CSS files, which Node can't read. The other packages are modules that Node can't link in VM
    // contexts.
    server: { deps: { inline: ['vant', 'axios', 'echarts', 'zrender'] } },
  },
}))
