import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import pluginVue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'
import { readdirSync } from 'node:fs'

/** The folders of src in building order: each may import itself and what stands before it. The areas come last. */
const layers = ['config', 'util', 'platform', 'store', 'flow', 'ui', 'app']
const others = ['common', 'gallery', 'testing', 'styles']
const areas = readdirSync('src', { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && ![...layers, ...others].includes(entry.name))
  .map(({ name }) => name)

/** The way to the shell for what may not import it; screens use the stores and `navigation`. */
const BUS = 'store/appBus'

function mayNotImport(folder, forbidden) {
  return {
    files: [`src/${folder}/**/*.{ts,vue}`],
    ignores: ['src/**/*.test.ts', 'src/app/routes.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ group: forbidden.map((name) => `@/${name}`), message: 'Imports run downwards only.' }] },
      ],
    },
  }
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
  ...layers.map((layer, at) => mayNotImport(layer, [...layers.slice(at + 1), 'common', ...areas])),
  ...['common', ...areas].map((area) => mayNotImport(area, [...areas.filter((other) => other !== area), BUS])),
  prettier,
)
