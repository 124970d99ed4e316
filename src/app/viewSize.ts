import { useAppStore } from '@/store/modules/app'

const RESIZE_DEBOUNCE_MS = 300
let resizeTimer: ReturnType<typeof setTimeout> | undefined

/**
 * Stores the height that is left for a screen, once the size of the window and the visible bars have stopped changing.
 * No screen reads this value, because CSS sets the height of the screens. It is kept on purpose.
 */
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
