import pictures from 'virtual:home-pictures'

/** Returns the URL of a picture by its path, such as "imgs/svg/homepage/sign.svg". Most are bundled as data URLs. */
export function pictureSource(path: string): string {
  return pictures[path] ?? path
}
