import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import pluginVue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'
import { readdirSync } from 'node:fs'
import { dirname, isAbsolute, join, relative, resolve, sep } from 'node:path'

/** The folders of src in building order: each may import itself and what stands before it. */
const layers = ['config', 'util', 'ui', 'platform', 'store', 'flow', 'app', 'common']
const others = ['testing', 'styles']
/** All others are areas. They stand behind the layers, and none imports another. */
const areas = readdirSync('src', { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && ![...layers, ...others].includes(entry.name))
  .map(({ name }) => name)

/** Says why a file may not import another, both named from src on. */
function objection(file, imported) {
  const [here, there] = [file, imported].map((path) => path.split(sep)[0])
  const isScreen = here === 'common' || areas.includes(here)
  if (isScreen && imported.startsWith(join('store', 'appBus'))) return 'Screens use the stores and `navigation`.'
  if (here === there) return undefined
  if (layers.includes(here) && [...layers.slice(layers.indexOf(here)), ...areas].includes(there))
    return `src/${there}/ is built on src/${here}/, which may not import it.`
  if (areas.includes(here) && areas.includes(there))
    return 'Areas share by src/common/, and open each other by `navigation`.'
}

/** Looks at all ways to import, by "@/" or a relative path. */
const importOrder = {
  create: (context) => ({
    '[source.value]'({ source }) {
      const path = String(source.value).replace(/^@(?=\/)/, resolve('src'))
      if (!isAbsolute(path) && !path.startsWith('.')) return
      const [file, imported] = [context.filename, resolve(dirname(context.filename), path)]
      const message = objection(relative('src', file), relative('src', imported))
      if (message) context.report({ node: source, message })
    },
  }),
}

export default defineConfigWithVueTs(
  { ignores: ['dist', 'android', 'ios', '.cache', 'test-results', 'playwright-report', 'src/components.d.ts'] },
  pluginVue.configs['flat/recommended'],
  vueTsConfigs.strict,
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/component-definition-name-casing': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-non-null-assertion': 'error',
      '@typescript-eslint/no-dynamic-delete': 'off',
      'no-console': 'error',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  { files: ['devserver/**', 'scripts/**', 'e2e/**', '*.{js,ts}'], rules: { 'no-console': 'off' } },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/**/*.test.ts', 'src/app/routes.ts'],
    plugins: { mixora: { rules: { 'import-order': importOrder } } },
    rules: { 'mixora/import-order': 'error' },
  },
  prettier,
)
