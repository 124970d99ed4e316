import { defineConfigWithVueTs, vueTsConfigs } from '@vue/eslint-config-typescript'
import pluginVue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'
import { dirname, isAbsolute, join, relative, resolve, sep } from 'node:path'

/** The folders of `src/`, from the lowest layer to the highest. Each may import only itself and lower layers. */
const layers = ['config', 'util', 'ui', 'platform', 'store', 'flow', 'app', 'common', 'testing', 'areas']

/** Returns the folder that a file belongs to. Each area counts as a separate folder. */
function folderOf(path) {
  const [layer, area] = path.split(sep)
  return layer === 'areas' ? join(layer, area) : layer
}

/** Returns why `file` may not import `imported`, or undefined if it may. Both paths are relative to `src/`. */
function findImportError(file, imported) {
  const [folder, importedFolder] = [file, imported].map(folderOf)
  const [layer, importedLayer] = [folder, importedFolder].map((path) => layers.indexOf(path.split(sep)[0]))
  if (['common', 'areas'].includes(layers[layer]) && imported.startsWith(join('store', 'appBus')))
    return 'Screens import the stores and `navigation` instead.'
  if (folder === importedFolder || layer === -1) return undefined
  if (importedFolder === 'testing') return 'Only tests may import src/testing/.'
  if (layer === importedLayer) return 'Areas share code in src/common/, and open each other with `navigation`.'
  if (layer < importedLayer) return `src/${folder}/ may not import src/${importedFolder}/, which is a higher layer.`
}

/** Calls `check` for every import of a file in `src/`, with both paths relative to `src/`. */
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
      const message = findImportError(file, imported)
      if (message) context.report({ node, message })
    }),
}

/** Imports within a folder of `src/` use relative paths. All others begin with "@/". */
const importPaths = {
  meta: { fixable: 'code' },
  create: (context) =>
    checkImports(context, (node, file, imported) => {
      const isSameFolder = folderOf(file) === folderOf(imported)
      if (isSameFolder === node.value.startsWith('.')) return
      const relativePath = relative(dirname(file), imported)
      const path = (isSameFolder ? relativePath.replace(/^(?!\.)/, './') : join('@', imported)).replaceAll(sep, '/')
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
  {
    files: ['{src,e2e,devserver}/**/*.{ts,vue}'],
    languageOptions: { parserOptions: { projectService: true, extraFileExtensions: ['.vue'] } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  prettier,
)
