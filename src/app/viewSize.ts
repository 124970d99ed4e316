import { useAppStore } from '@/store/modules/app'

const RESIZE_DEBOUNCE_MS = 300
let resizeTimer: ReturnType<typeof setTimeout> | undefined

/** Updates the height that is available to screens, after the window has stopped resizing. */
export function updateViewHeight(): void {
  clearTimeout(resizeTimer)
  resizeTimer = setTimeout(() => {
    const app = useAppStore()
    const height = `${window.innerHeight}px`
    const measured = document.querySelector('.kro-bottom-nav, .kro-bottom-btn')
    if (measured) app.setContentBottomHeight({ value: `${measured.clientHeight}px` })
    const bar = app.getBottomBtnVisible ? '36px' : app.getBottomNavVisible ? app.getContentBottomHeight : '0px'
    app.setContentHeight({ value: `calc(${height} - 48px - ${bar} )` })
  }, RESIZE_DEBOUNCE_MS)
}
