import type { Rollup } from 'vite'

/** Names the chunk's script and those that it imports. */
export function scriptsOf(chunk: Rollup.OutputChunk, bundle: Rollup.OutputBundle, known = new Set<string>()): string[] {
  known.add(chunk.fileName)
  for (const name of chunk.imports) {
    const imported = bundle[name]
    if (imported?.type === 'chunk' && !known.has(name)) scriptsOf(imported, bundle, known)
  }
  return [...known]
}
