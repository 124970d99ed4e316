import type { Plugin } from 'vite'

/**
 * Syntax that makes older web views ignore the whole CSS rule. The build converts most newer syntax for them, but not
 * this.
 */
const UNSUPPORTED = /@media[^{]*(not \(|[<>])[^{]*|:not\([^)]*,[^)]*\)/

/** Fails the build if a style of the app or of a package wouldn't work on older phones. */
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
