import type { IncomingMessage, ServerResponse } from 'node:http'
import { createServer, type Plugin, type ViteDevServer } from 'vite'

type Middleware = (request: IncomingMessage, response: ServerResponse, next: () => void) => void

/** Mounts the local server on Vite's own, in development and in a preview of the built client. */
export function localServer(): Plugin {
  async function middleware(loader: ViteDevServer): Promise<Middleware> {
    const module = (await loader.ssrLoadModule('/devserver/middleware.ts')) as { middleware: Middleware }
    return module.middleware
  }

  return {
    name: 'mixora-local-server',
    apply: (_config, { command }) => command === 'serve' && !process.env.VITEST,
    async configureServer(server) {
      if (server.config.server.middlewareMode) return
      server.middlewares.use(await middleware(server))
    },
    async configurePreviewServer(preview) {
      const loader = await createServer({
        server: { middlewareMode: true, hmr: false, ws: false },
        optimizeDeps: { noDiscovery: true },
        appType: 'custom',
      })
      preview.middlewares.use(await middleware(loader))
      preview.httpServer.on('close', () => void loader.close())
    },
  }
}
