import pictures from 'virtual:home-pictures'

/** Returns the source of a home page picture, such as "imgs/svg/homepage/sign.svg". Most of them are bundled. */
export function pictureSource(path: string): string {
  return pictures[path] ?? path
}
