import type { Plugin } from 'vite'

/** CSS that the build doesn't convert for older web views. They ignore the rule or the declaration that contains it. */
const UNSUPPORTED =
  /@media[^{]*(not \(|[<>])[^{]*|:not\([^)]*,[^)]*\)|(?<=[;{])(aspect-ratio|translate|rotate|scale):[^;}]*/

/** Fails the build if a style of the app or of a package wouldn't work on older phones. */
export function checkStyleSupport(): Plugin {
  return {
    name: 'mixora-check-style-support',
    apply: 'build',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'asset' || !file.fileName.endsWith('.css')) continue
        const [unsupported] = UNSUPPORTED.exec(String(file.source)) ?? []
        if (unsupported)
          this.error(
            `${file.fileName}: older phones ignore "${unsupported}". ` +
              'Write (min-width: 1025px), :not(a):not(b), a height or a transform instead.',
          )
      }
    },
  }
}
