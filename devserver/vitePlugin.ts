import { createServer, type Plugin, type PreviewServer, type ViteDevServer } from 'vite'

type LocalServerModule = typeof import('./middleware')

/** Adds the local server to Vite's development and preview servers. */
export function localServer(): Plugin {
  function mount(host: ViteDevServer | PreviewServer, loader: ViteDevServer): void {
    let current: LocalServerModule | undefined
    /** Loads the server's code before each request, so that changes take effect immediately. */
    async function load(): Promise<LocalServerModule> {
      const module = (await loader.ssrLoadModule('/devserver/middleware.ts')) as LocalServerModule
      if (current && current !== module) module.restoreSessions(current)
      return (current = module)
    }

    host.middlewares.use((request, response, next) => {
      load()
        .then(({ middleware }) => middleware(request, response, next))
        .catch(next)
    })
    host.httpServer?.on('upgrade', (request, socket, head) => {
      load()
        .then(({ handleChatUpgrade }) => handleChatUpgrade(request, socket, head))
        .catch(() => socket.destroy())
    })
  }

  return {
    name: 'mixora-local-server',
    apply: (_config, { command }) => command === 'serve' && !process.env.VITEST,
    configureServer(server) {
      // The server that `configurePreviewServer` creates only loads the code.
      if (!server.config.server.middlewareMode) mount(server, server)
    },
    async configurePreviewServer(preview) {
      const loader = await createServer({
        cacheDir: '.cache/preview',
        server: { middlewareMode: true, hmr: false, ws: false, watch: null },
        optimizeDeps: { noDiscovery: true },
        appType: 'custom',
      })
      // Browsers cache these files, as with the settings in docs/hosting.md.
      preview.middlewares.use('/assets', (_, response, next) => {
        response.setHeader('Cache-Control', 'max-age=31536000, immutable')
        next()
      })
      mount(preview, loader)
      preview.httpServer.on('close', () => void loader.close())
    },
  }
}
