import type { Rollup } from 'vite'

/** Returns the file names of the chunk and of all chunks that it imports, directly or indirectly. */
export function scriptsOf(chunk: Rollup.OutputChunk, bundle: Rollup.OutputBundle, known = new Set<string>()): string[] {
  known.add(chunk.fileName)
  for (const name of chunk.imports) {
    const imported = bundle[name]
    if (imported?.type === 'chunk' && !known.has(name)) scriptsOf(imported, bundle, known)
  }
  return [...known]
}
