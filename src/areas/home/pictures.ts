import pictures from 'virtual:home-pictures'

/** The source of a home page's picture, such as "imgs/svg/homepage/sign.svg"; most are part of the script. */
export function pictureSource(path: string): string {
  return pictures[path] ?? path
}
