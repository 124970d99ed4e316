/** The app's own icons for maps. Trucks point north. */
export const MapIcons = {
  plant: pin('#1f6feb', '<path d="M8 18v-8l2-2.5 2 2.5v8M12 13h5v5M6.5 18h12"/>'),
  site: pin('#e8590c', '<path d="M9 18V7.5h9.5M9 11l3.5-3.5M16 7.5v4M6.5 18h5M14 15h4v3h-4z"/>'),
  me: pin('#175cdd', '<circle cx="12.5" cy="9.5" r="2.8"/><path d="M7.5 18c.5-3 2.5-4 5-4s4.5 1 5 4"/>'),
  mixer: truck('#1a8f4c', '<ellipse cx="14" cy="27" rx="6.5" ry="10.5"/><path d="M8 24l12-4M8 31l12-4" />'),
  mixerReturning: truck('#7b8894', '<ellipse cx="14" cy="27" rx="6.5" ry="10.5"/><path d="M8 24l12-4M8 31l12-4"/>'),
  pump: truck('#8a3ffc', '<path d="M10 16v21M14 16v21M18 16v21M10 37h8"/>'),
  materialTruck: truck('#b45f06', '<path d="M8 16h12v22H8zM8 23h12M8 30h12"/>'),
} as const

export type CarIcon = 'mixer' | 'mixerReturning' | 'pump' | 'materialTruck'

/** 25 x 34 pixels, with the tip at the bottom. */
function pin(color: string, symbol: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="25" height="34" viewBox="0 0 25 34" display="block">
    <path d="M12.5 33.5C9 27 1 21 1 12.5a11.5 11.5 0 0 1 23 0C24 21 16 27 12.5 33.5z" fill="${color}" stroke="#fff"/>
    <g fill="none" stroke="#fff" stroke-width="1.7" stroke-linejoin="round" stroke-linecap="round">${symbol}</g>
  </svg>`
}

/** 28 x 42 pixels, rotated around the center. */
function truck(color: string, load: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="28" height="42" viewBox="0 0 28 42" display="block">
    <g stroke="#fff" stroke-width="1.5" stroke-linejoin="round">
      <rect x="6" y="2" width="16" height="10" rx="3" fill="${color}"/>
      <rect x="5" y="13" width="18" height="27" rx="3" fill="${color}"/>
    </g>
    <path d="M9 5.5h10" stroke="#fff" stroke-width="2.5" stroke-linecap="round"/>
    <g fill="none" stroke="#fff" stroke-width="1.5" stroke-linecap="round">${load}</g>
  </svg>`
}
