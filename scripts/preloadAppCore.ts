import type { Plugin } from 'vite'
import { scriptsOf } from './scriptsOf.ts'

const APP_CORE = '/src/app/appCore.ts'

/**
 * A user who has signed in before needs the whole client at once, so its scripts load beside the first one. A file
 * names them, because servers with a strict policy refuse scripts that stand in the page.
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
        // Safari never asks again for a script that was lost while the page preloaded it: as a script, it does.
        html: html.replace(/<link rel="modulepreload"(.*) href=(.*)>/g, '<script type="module"$1 src=$2></script>'),
        tags: [{ tag: 'script', injectTo: 'head-prepend', attrs: { src: `./${early}`, async: true } }],
      }),
    },
  }
}
