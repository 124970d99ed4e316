/** The browser's name as developer notices show it. */
export function BrowserType(): 'IE' | 'Firefox' | 'Opera' | 'Chrome' | 'Safari' | 'Unkown' {
  if ('ActiveXObject' in window && agentHas('MSIE')) return 'IE'
  if (agentHas('Firefox')) return 'Firefox'
  if ('opera' in window) return 'Opera'
  if (agentHas('Chrome') && 'chrome' in window) return 'Chrome'
  if (agentHas('Safari') && agentHas('Version')) return 'Safari'
  return 'Unkown'
}

export function isPC(): boolean {
  return !['Android', 'iPhone', 'SymbianOS', 'Windows Phone', 'iPad', 'iPod'].some(agentHas)
}

export function isiPad(): boolean {
  return agentHas('iPad')
}

function agentHas(word: string): boolean {
  return navigator.userAgent.includes(word)
}
