/**
 * Runs `load`. If a stylesheet fails to load, requests it once more with a different URL, because some browsers never
 * retry the same URL. Without the stylesheet, the scripts that need it would fail, too.
 */
export async function retryFailedStyles<T>(load: () => Promise<T>): Promise<T> {
  const styles: Promise<unknown>[] = []
  const retryStylesheet = (event: VitePreloadErrorEvent) => {
    const [, url] = /^Unable to preload CSS for (.+)$/.exec(event.payload.message) ?? []
    if (!url) return
    event.preventDefault()
    const stylesheet = loadStylesheet(`${url}?${Date.now()}`)
    stylesheet.catch(() => undefined)
    styles.push(stylesheet)
  }
  window.addEventListener('vite:preloadError', retryStylesheet)
  try {
    const loaded = await load()
    await Promise.all(styles)
    return loaded
  } finally {
    window.removeEventListener('vite:preloadError', retryStylesheet)
  }
}

/** Requests the page's main stylesheet again if it failed to load. Without it, the whole app would be unstyled. */
export function retryMainStylesheet(): void {
  const link = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
  const isMissing = !getComputedStyle(document.documentElement).getPropertyValue('--accent')
  if (link && isMissing) link.href += `?${Date.now()}`
}

function loadStylesheet(href: string): Promise<unknown> {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href })
  document.head.append(link)
  return new Promise((resolve, reject) => {
    link.addEventListener('load', resolve)
    link.addEventListener('error', () => {
      link.remove()
      reject(new Error('the stylesheet failed to load'))
    })
  })
}
