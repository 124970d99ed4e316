import type { Plugin } from 'vite'

const CLIENT = '/src/app/client.ts'

/** A user who has signed in before needs the whole client at once, so its script loads beside the first one. */
export function earlyClient(): Plugin {
  return {
    name: 'mixora-early-client',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_html, { bundle = {} }) {
        const client = Object.values(bundle).find(
          (file) => file.type === 'chunk' && file.facadeModuleId?.endsWith(CLIENT),
        )
        if (!client) throw new Error(`${CLIENT} is no script of its own`)
        const link = `{ rel: 'modulepreload', href: './${client.fileName}' }`
        const children = `try {
        if (localStorage.expire) document.head.append(Object.assign(document.createElement('link'), ${link}))
      } catch {}`
        // Goes before the styles, because they delay every script behind them.
        return [{ tag: 'script', injectTo: 'head-prepend', children }]
      },
    },
  }
}
