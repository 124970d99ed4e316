import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const MODULE = 'virtual:home-pictures'
const FOLDERS = ['imgs/svg/', 'imgs/svg/homepage/']
const HOME_PICTURE = /\/(homepage\/|icon_homepage_|icon_boss_).*\.svg$/

/**
 * Inlines the pictures of the home pages into the scripts. Otherwise, requests for a dozen small files would delay the
 * page's data.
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
  const toFile = (path: string) => fileURLToPath(new URL(`../public/${path}`, import.meta.url))
  const paths = FOLDERS.flatMap((folder) => readdirSync(toFile(folder)).map((name) => folder + name))
  const toDataUrl = (path: string) =>
    `data:image/svg+xml,${encodeURIComponent(readFileSync(toFile(path), 'utf8').trim())}`
  return Object.fromEntries(paths.filter((path) => HOME_PICTURE.test(path)).map((path) => [path, toDataUrl(path)]))
}
