import { gzipSync } from 'node:zlib'
import type { Plugin, Rollup } from 'vite'
import { scriptsOf } from './scriptsOf.ts'

/** Limit for the login page's compressed scripts and styles. They include parts of Vue that only later screens use. */
const MAX_BYTES = 83_000

/**
 * Fails the build for the end-to-end tests if the login page exceeds the limit. Release builds aren't checked, because
 * their size depends on the company's settings.
 */
export function checkLoginPageSize(): Plugin {
  return {
    name: 'mixora-check-login-page-size',
    apply: (_config, { command, mode }) => command === 'build' && mode === 'e2e',
    generateBundle(_options, bundle) {
      const entries = Object.values(bundle).flatMap((file) => (file.type === 'chunk' && file.isEntry ? file : []))
      const scripts = entries.flatMap((entry) => scriptsOf(entry, bundle))
      const files = new Set(scripts.flatMap((name) => [name, ...stylesOf(bundle[name])]))

      const size = [...files].reduce((sum, name) => sum + compressedSize(bundle[name]), 0)
      const kilobytes = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`
      const summary = `the login page transfers ${kilobytes(size)} of at most ${kilobytes(MAX_BYTES)}`
      if (size > MAX_BYTES) this.error(summary)
      this.info(summary)
    },
  }
}

function stylesOf(chunk: Rollup.OutputChunk | Rollup.OutputAsset | undefined): Iterable<string> {
  return (chunk as { viteMetadata?: { importedCss: Set<string> } } | undefined)?.viteMetadata?.importedCss ?? []
}

function compressedSize(file: Rollup.OutputChunk | Rollup.OutputAsset | undefined): number {
  if (!file) return 0
  return gzipSync(file.type === 'chunk' ? file.code : file.source).length
}
