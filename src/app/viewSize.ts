import { useAppStore } from '@/store/modules/app'

const SETTLING = 300
let settling: ReturnType<typeof setTimeout> | undefined

/** Scales all sizes in rem with the page's width. */
export function fontSetter(): void {
  const size = ((document.body.clientWidth - 320) / 704) * 6 + 14
  document.documentElement.style.fontSize = `${size}px`
  measureBottomBar('.kro-bottom-nav')
}

/** Tells screens how much height is left for them, once the window has settled. */
export function updateViewHeight(): void {
  clearTimeout(settling)
  settling = setTimeout(() => {
    const app = useAppStore()
    const height = `${window.innerHeight}px`
    measureBottomBar('.kro-bottom-nav, .kro-bottom-btn')
    const bar = app.getBottomBtnVisible ? '36px' : app.getBottomNavVisible ? app.getContentBottomHeight : '0px'
    app.setContentHeight({ value: `calc(${height} - 48px - ${bar} )` })
  }, SETTLING)
}

function measureBottomBar(selector: string): void {
  const bar = document.querySelector(selector)
  if (bar) useAppStore().setContentBottomHeight({ value: `${bar.clientHeight}px` })
}
