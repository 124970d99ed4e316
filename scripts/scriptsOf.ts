import type { Rollup } from 'vite'

/** Returns the file names of the chunk and of all chunks that it imports, directly or indirectly. */
export function scriptsOf(
  chunk: Rollup.OutputChunk,
  bundle: Rollup.OutputBundle,
  visited = new Set<string>(),
): string[] {
  visited.add(chunk.fileName)
  for (const name of chunk.imports) {
    const imported = bundle[name]
    if (imported?.type === 'chunk' && !visited.has(name)) scriptsOf(imported, bundle, visited)
  }
  return [...visited]
}
