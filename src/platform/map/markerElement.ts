import type { MarkerOptions } from './types'

/**
 * Prepares a marker's element. The map moves the element's parent, so the element's own `transform` is free for the
 * heading.
 */
export function prepareMarker({ element, anchor: [x, y], title, heading }: MarkerOptions): void {
  element.style.transformOrigin = `${x}px ${y}px`
  if (title) element.title = title
  if (heading) turnMarker(element, heading)
}

export function turnMarker(element: HTMLElement, heading: number): void {
  element.style.transform = `rotate(${heading}deg)`
}
