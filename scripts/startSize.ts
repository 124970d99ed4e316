import { gzipSync } from 'node:zlib'
import type { Plugin, Rollup } from 'vite'

/**
 * Limit for the login page's compressed scripts and styles, in bytes. It includes parts of Vue that only later screens
 * use.
 */
const LIMIT = 88_000

/** Fails the build when the first script, which shows the login page, grows past the limit. */
export function startSize(): Plugin {
  return {
    name: 'mixora-start-size',
    apply: 'build',
    generateBundle(_options, bundle) {
      const chunks = Object.values(bundle).filter((file): file is Rollup.OutputChunk => file.type === 'chunk')
      const files = new Set<string>()
      chunks.filter((chunk) => chunk.isEntry).forEach((chunk) => collect(chunk, bundle, files))

      const size = [...files].reduce((sum, name) => sum + compressed(bundle[name]), 0)
      const kilobytes = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`
      const told = `the login page transfers ${kilobytes(size)} of at most ${kilobytes(LIMIT)}`
      if (size > LIMIT) this.error(told)
      this.info(told)
    },
  }
}

function collect(chunk: Rollup.OutputChunk, bundle: Rollup.OutputBundle, files: Set<string>): void {
  if (files.has(chunk.fileName)) return
  files.add(chunk.fileName)
  const styles = (chunk as { viteMetadata?: { importedCss: Set<string> } }).viteMetadata?.importedCss ?? []
  for (const style of styles) files.add(style)
  for (const name of chunk.imports) {
    const imported = bundle[name]
    if (imported?.type === 'chunk') collect(imported, bundle, files)
  }
}

function compressed(file: Rollup.OutputChunk | Rollup.OutputAsset | undefined): number {
  if (!file) return 0
  return gzipSync(file.type === 'chunk' ? file.code : file.source).length
}
