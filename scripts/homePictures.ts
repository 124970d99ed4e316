import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const MODULE = 'virtual:home-pictures'
const FOLDERS = ['imgs/svg/', 'imgs/svg/homepage/']
const OF_HOMES = /\/(homepage\/|icon_homepage_|icon_boss_).*\.svg$/

/**
 * Inlines the pictures of the home pages into the scripts. Otherwise a dozen small files would delay the page's data.
 */
export function homePictures(): Plugin {
  return {
    name: 'mixora-home-pictures',
    resolveId: (id) => (id === MODULE ? `\0${MODULE}` : undefined),
    load: (id) => (id === `\0${MODULE}` ? `export default ${JSON.stringify(pictures())}` : undefined),
  }
}

/** Returns the pictures as data URLs, by the paths that the app uses for them. */
function pictures(): Record<string, string> {
  const address = (path: string) => fileURLToPath(new URL(`../public/${path}`, import.meta.url))
  const paths = FOLDERS.flatMap((folder) => readdirSync(address(folder)).map((name) => folder + name))
  const source = (path: string) =>
    `data:image/svg+xml,${encodeURIComponent(readFileSync(address(path), 'utf8').trim())}`
  return Object.fromEntries(paths.filter((path) => OF_HOMES.test(path)).map((path) => [path, source(path)]))
}
