import type { Plugin } from 'vite'

/**
 * What older web views drop together with its whole rule. Most of what is new to them the build writes in older words, but
 * not these.
 */
const UNSUPPORTED = /@media[^{]*(not \(|[<>])[^{]*|:not\([^)]*,[^)]*\)/

/** Fails the build when a style of ours or of a package would be missing on older phones. */
export function checkStyleSupport(): Plugin {
  return {
    name: 'mixora-older-styles',
    apply: 'build',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
        const [found] = UNSUPPORTED.exec(String(file.source)) ?? []
        if (found)
          this.error(`${file.fileName}: older phones drop "${found}". Write (min-width: 1025px), and :not(a):not(b).`)
      }
    },
  }
}
