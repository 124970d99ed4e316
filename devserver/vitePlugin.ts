import type { IncomingMessage, ServerResponse } from 'node:http'
import { createServer, type Plugin, type PreviewServer, type ViteDevServer } from 'vite'

interface LocalServerModule {
  middleware(request: IncomingMessage, response: ServerResponse, next: () => void): void
  joinChats(server: object): void
}

/** Mounts the local server on Vite's own, in development and in a preview of the built client. */
export function localServer(): Plugin {
  async function mount(host: ViteDevServer | PreviewServer, loader: ViteDevServer): Promise<void> {
    const module = (await loader.ssrLoadModule('/devserver/middleware.ts')) as LocalServerModule
    host.middlewares.use(module.middleware)
    if (host.httpServer) module.joinChats(host.httpServer)
  }

  return {
    name: 'mixora-local-server',
    apply: (_config, { command }) => command === 'serve' && !process.env.VITEST,
    async configureServer(server) {
      if (server.config.server.middlewareMode) return
      await mount(server, server)
    },
    async configurePreviewServer(preview) {
      const loader = await createServer({
        server: { middlewareMode: true, hmr: false, ws: false },
        optimizeDeps: { noDiscovery: true },
        appType: 'custom',
      })
      await mount(preview, loader)
      preview.httpServer.on('close', () => void loader.close())
    },
  }
}
