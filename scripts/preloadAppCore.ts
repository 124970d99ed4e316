import type { Plugin } from 'vite'
import { scriptsOf } from './scriptsOf.ts'

const APP_CORE = '/src/app/appCore.ts'

/**
 * Preloads the scripts of the whole app if the user has signed in before. The code has its own file, because a strict
 * content security policy blocks inline scripts.
 */
export function preloadAppCore(): Plugin {
  let early = ''
  return {
    name: 'mixora-early-client',
    apply: 'build',
    enforce: 'pre',
    generateBundle: {
      order: 'pre',
      handler(_options, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const client = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(APP_CORE))
        if (!client) throw new Error(`${APP_CORE} is no script of its own`)
        const first = new Set(chunks.filter(({ isEntry }) => isEntry).flatMap((chunk) => scriptsOf(chunk, bundle)))
        const addresses = scriptsOf(client, bundle).flatMap((name) => (first.has(name) ? [] : `./${name}`))
        const source = `try {
  if (localStorage.expire)
    for (const href of ${JSON.stringify(addresses)})
      document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
} catch {}
`
        early = this.getFileName(this.emitFile({ type: 'asset', name: 'early.js', source }))
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler: (html) => ({
        // Safari never retries a script that failed to preload with `modulepreload`. With a script tag, it does.
        html: html.replace(/<link rel="modulepreload"(.*) href=(.*)>/g, '<script type="module"$1 src=$2></script>'),
        tags: [{ tag: 'script', injectTo: 'head-prepend', attrs: { src: `./${early}`, async: true } }],
      }),
    },
  }
}
