import { useAppStore } from '@/store/modules/app'

const RESIZE_DEBOUNCE_MS = 300
let resizeTimer: ReturnType<typeof setTimeout> | undefined

/** Updates the height that is available to screens, after the window has stopped resizing. */
export function updateViewHeight(): void {
  clearTimeout(resizeTimer)
  resizeTimer = setTimeout(() => {
    const app = useAppStore()
    const height = `${window.innerHeight}px`
    const bar = document.querySelector('.kro-bottom-nav, .kro-bottom-btn')
    if (bar) app.setContentBottomHeight({ value: `${bar.clientHeight}px` })
    // The tool bar is 48 px high. The bottom buttons count as 36 px, without the space around them.
    const barHeight = app.getBottomBtnVisible ? '36px' : app.getBottomNavVisible ? app.getContentBottomHeight : '0px'
    app.setContentHeight({ value: `calc(${height} - 48px - ${barHeight} )` })
  }, RESIZE_DEBOUNCE_MS)
}
