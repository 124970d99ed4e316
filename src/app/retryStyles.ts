/**
 * A stylesheet that fails to load also stops the scripts that need it, and some browsers never ask for it again. This
 * loads it under another address, while the scripts go on.
 */
export async function retryFailedStyles<T>(load: () => Promise<T>): Promise<T> {
  const styles: Promise<unknown>[] = []
  const retryStylesheet = (event: VitePreloadErrorEvent) => {
    const [, address] = /^Unable to preload CSS for (.+)$/.exec(event.payload.message) ?? []
    if (!address) return
    event.preventDefault()
    const asked = loadStylesheet(`${address}?${Date.now()}`)
    asked.catch(() => undefined)
    styles.push(asked)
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

/** The same for the page's first stylesheet, without which the whole client would stay bare. */
export function retryMainStylesheet(): void {
  const link = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')
  const isLost = !getComputedStyle(document.documentElement).getPropertyValue('--accent')
  if (link && isLost) link.href += `?${Date.now()}`
}

function loadStylesheet(href: string): Promise<unknown> {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href })
  document.head.append(link)
  return new Promise((resolve, reject) => {
    link.addEventListener('load', resolve)
    link.addEventListener('error', () => {
      link.remove()
      reject(new Error('styles are lost'))
    })
  })
}
