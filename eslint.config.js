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

/** Calls `check` for every import from src, with both files named from src on. */
function checkImports(context, check) {
  return {
    '[source.value]'({ source }) {
      const path = String(source.value).replace(/^@(?=\/)/, resolve('src'))
      const imported = relative('src', resolve(dirname(context.filename), path))
      const isOurs = (isAbsolute(path) || path.startsWith('.')) && !imported.startsWith('..')
      if (isOurs) check(source, relative('src', context.filename), imported)
    },
  }
}

const importOrder = {
  create: (context) =>
    checkImports(context, (node, file, imported) => {
      const message = objection(file, imported)
      if (message) context.report({ node, message })
    }),
}

/** Inside one folder of src, paths are relative; all others begin with "@/". */
const importPaths = {
  meta: { fixable: 'code' },
  create: (context) =>
    checkImports(context, (node, file, imported) => {
      const isNear = file.split(sep)[0] === imported.split(sep)[0]
      if (isNear === node.value.startsWith('.')) return
      const near = relative(dirname(file), imported)
      const path = (isNear ? near.replace(/^(?!\.)/, './') : join('@', imported)).replaceAll(sep, '/')
      const fix = (fixer) => fixer.replaceText(node, `'${path}'`)
      context.report({ node, message: `Write '${path}'.`, fix })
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
      'no-duplicate-imports': 'error',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  { files: ['devserver/**', 'scripts/**', 'e2e/**', '*.{js,ts}'], rules: { 'no-console': 'off' } },
  {
    files: ['src/**/*.{ts,vue}'],
    plugins: { mixora: { rules: { 'import-order': importOrder, 'import-paths': importPaths } } },
    rules: { 'mixora/import-order': 'error', 'mixora/import-paths': 'error' },
  },
  { files: ['src/**/*.test.ts', 'src/app/routes.ts'], rules: { 'mixora/import-order': 'off' } },
  prettier,
)
