import type { Plugin } from 'vite'
import { icons, type IconName } from '../src/ui/icons.ts'

const ICON_STYLES = '/vant/es/icon/index.css'

/** The names of the icons that Vant's widgets use, with the app's own icons that replace them. */
const replacements: Record<string, IconName> = {
  arrow: 'chevron_right',
  'arrow-down': 'expand_more',
  'arrow-left': 'chevron_left',
  clear: 'clear',
  cross: 'clear',
  minus: 'remove',
  'photo-fail': 'photo',
  plus: 'add',
  search: 'search',
  star: 'star',
  'star-o': 'star',
  success: 'check',
}

/** Replaces Vant's icon font, which would add 28 kB to the compressed download, with the app's own icons. */
export function widgetIcons(): Plugin {
  return {
    name: 'mixora-widget-icons',
    enforce: 'pre',
    load(id) {
      return id.split('?')[0]?.endsWith(ICON_STYLES) ? styles() : undefined
    },
  }
}

function styles(): string {
  const rules = Object.entries(replacements).map(([name, icon]) => {
    const fill = name === 'star' ? '#000' : 'none'
    return `.van-icon-${name}::before{--icon:url("${toDataUrl(icons[icon], fill)}")}`
  })
  return `
    .van-icon{position:relative;display:inline-block;line-height:1}
    .van-icon::before{display:inline-block;width:1em;height:1em;content:"";background:currentcolor;
      -webkit-mask:var(--icon) center/contain no-repeat;mask:var(--icon) center/contain no-repeat}
    .van-icon__image{display:block;width:1em;height:1em;object-fit:contain}
    ${rules.join('')}`
}

function toDataUrl(path: string, fill: string): string {
  const stroke = 'stroke="#000" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="${fill}" ${stroke}><path d="${path}"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}
