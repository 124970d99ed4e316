import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import pluginVue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'

/** The folders of src in building order: each may import itself and what stands before it. */
const layers = ['config', 'util', 'platform', 'store', 'flow', 'ui', 'app', 'common']
const areas = [
  'account',
  'orders',
  'dispatch',
  'waybills',
  'documents',
  'pumps',
  'home',
  'messages',
  'statistics',
  'boss',
  'bosssamples',
  'equipment',
  'audits',
  'lab',
]

const WAYS = '/^(openRoute|goBack|currentRoute|restart)$/'
const throughBus = ['[object.name="vm"]', '[object.object.name="AppBus"][object.property.name="vm"]'].map((bus) => ({
  selector: `MemberExpression${bus}[property.name!=${WAYS}]`,
  message: 'Screens read the stores themselves: useOrderStore() and the like.',
}))

function mayNotImport(folder, forbidden) {
  return {
    files: [`src/${folder}/**/*.{ts,vue}`],
    ignores: ['src/**/*.test.ts', 'src/app/routes.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ group: forbidden.map((name) => `@/${name}/**`), message: 'Imports run downwards only.' }] },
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
    files: ['src/**'],
    ignores: ['src/{store,flow,ui,app,testing,gallery}/**', '**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...throughBus] },
  },
  ...layers.map((layer, at) => mayNotImport(layer, [...layers.slice(at + 1), ...areas])),
  ...areas.map((area) =>
    mayNotImport(
      area,
      areas.filter((other) => other !== area),
    ),
  ),
  prettier,
)
