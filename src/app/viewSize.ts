import { useAppStore } from '@/store/modules/app'

const SETTLING = 300
let settling: ReturnType<typeof setTimeout> | undefined

/** All sizes in rem follow the width of the page. */
export function fontSetter(): void {
  const size = ((document.body.clientWidth - 320) / 704) * 6 + 14
  document.documentElement.style.fontSize = `${size}px`
  measureBottomBar('.kro-bottom-nav')
}

/** Tells screens the height that is theirs, once the view has settled. */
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
