import type { Plugin } from 'vite'
import { scriptsOf } from './scriptsOf.ts'

const FULL_APP = '/src/app/fullApp.ts'

/**
 * Adds a small script to the page that preloads the chunks of `fullApp.ts` if there is a saved session. The script has
 * its own file, because a strict content security policy blocks inline scripts.
 */
export function preloadFullApp(): Plugin {
  let preloadScript = ''
  return {
    name: 'mixora-preload-full-app',
    apply: 'build',
    enforce: 'pre',
    generateBundle: {
      order: 'pre',
      handler(_options, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const fullApp = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(FULL_APP))
        if (!fullApp) throw new Error(`${FULL_APP} has no chunk of its own`)
        const loginPageScripts = new Set(
          chunks.filter(({ isEntry }) => isEntry).flatMap((chunk) => scriptsOf(chunk, bundle)),
        )
        const urls = scriptsOf(fullApp, bundle).flatMap((name) => (loginPageScripts.has(name) ? [] : `./${name}`))
        const source = `try {
  if (localStorage.expire)
    for (const href of ${JSON.stringify(urls)})
      document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))
} catch {}
`
        preloadScript = this.getFileName(this.emitFile({ type: 'asset', name: 'preloadFullApp.js', source }))
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler: (html) => ({
        // Safari never retries a script that failed to preload with `modulepreload`. With a script tag, it does. The
        // links that the script above adds can't be script tags, because these would run the full app. `reloadApp`
        // requests them again instead.
        html: html.replace(/<link rel="modulepreload"(.*) href=(.*)>/g, '<script type="module"$1 src=$2></script>'),
        tags: [{ tag: 'script', injectTo: 'head-prepend', attrs: { src: `./${preloadScript}`, async: true } }],
      }),
    },
  }
}
