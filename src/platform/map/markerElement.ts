import type { MarkerOptions } from './types'

/** Prepares a marker's element. Maps position its parent element, so `transform` can be used here for the heading. */
export function prepareMarker({ element, anchor: [x, y], title, heading }: MarkerOptions): void {
  element.style.transformOrigin = `${x}px ${y}px`
  if (title) element.title = title
  if (heading) turnMarker(element, heading)
}

export function turnMarker(element: HTMLElement, heading: number): void {
  element.style.transform = `rotate(${heading}deg)`
}
