import type { Page } from '@playwright/test'

/**
 * Enlarges the text of all pages opened later, as a phone's text zoom does. Font sizes in pixels are multiplied, and
 * everything measured in rem grows with them.
 */
export async function enlargeText(page: Page, factor: number): Promise<void> {
  await page.addInitScript((by) => {
    const enlarge = (rules: CSSRuleList) => {
      for (const rule of rules) {
        if (rule instanceof CSSGroupingRule) enlarge(rule.cssRules)
        if (!(rule instanceof CSSStyleRule)) continue
        const { style } = rule
        const size = style.fontSize.replace(/[\d.]+(?=px|vw)/g, (length) => String(Number(length) * by))
        if (size !== style.fontSize) style.fontSize = size
      }
    }
    // Each screen loads its own styles.
    const onLoad = ({ target }: Event) => {
      const { sheet } = target as HTMLLinkElement | HTMLStyleElement
      if (sheet) enlarge(sheet.cssRules)
    }
    document.addEventListener('load', onLoad, true)
  }, factor)
}

/** Lists texts that cannot be read even after scrolling: covered words and numbers, and numbers that are cut off. */
export function findHiddenTexts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>()
    const scrolled = new Map<Element, { left: number; top: number }>()
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      const owner = text.parentElement
      if (!owner?.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue
      // Skip SVGs and maps, which place their own labels, and elements without pointer events, which
      // `elementsFromPoint` misses.
      if (owner.closest('svg, .leaflet-container') || getComputedStyle(owner).pointerEvents === 'none') continue
      for (const { index, 0: word } of text.data.matchAll(/\d[\d.,:%-]*[^\d\s]?|[^\d\s]+/g)) {
        const range = document.createRange()
        range.setStart(text, index)
        range.setEnd(text, index + word.length)
        let flaw = flawOf(range, owner)
        if (flaw) {
          scrollTo(range, owner)
          flaw = flawOf(range, owner)
        }
        // Long names may be truncated, and text that is completely out of view belongs to another slide.
        if (flaw && flaw !== 'out of view' && (flaw !== 'cut' || /\d/.test(word)))
          found.add(`"${word}" of "${owner.textContent.trim().slice(0, 20)}" is ${flaw}`)
      }
    }
    for (const { value, scrollWidth, clientWidth } of document.querySelectorAll('input'))
      if (/\d/.test(value) && scrollWidth > clientWidth + 1) found.add(`"${value}" is cut in its field`)
    for (const [box, place] of scrolled) box.scrollTo({ ...place, behavior: 'instant' })
    return [...found]

    function flawOf(range: Range, owner: Element): string {
      const boxes = clippersOf(owner).map((box) => box.getBoundingClientRect())
      const left = Math.max(0, ...boxes.map((box) => box.left))
      const right = Math.min(innerWidth, ...boxes.map((box) => box.right))
      const top = Math.max(0, ...boxes.map((box) => box.top))
      const bottom = Math.min(innerHeight, ...boxes.map((box) => box.bottom))
      for (const line of range.getClientRects()) {
        const y = (line.top + line.bottom) / 2
        if (line.right <= left || line.left >= right || y <= top || y >= bottom) return 'out of view'
        if (line.left < left - 1 || line.right > right + 1) return 'cut'
        const half = Math.min(8, line.width / 2)
        for (const x of [line.left + half, (line.left + line.right) / 2, line.right - half]) {
          for (const hit of document.elementsFromPoint(x, y)) {
            // Messages and dialogs cover the page only for a while.
            if (hit.contains(owner) || owner.contains(hit) || hit.closest('.kro-snack-bar, .van-overlay, .van-popup'))
              break
            if (paints(hit, x, y)) return `covered by ${hit.localName}.${hit.classList}`
          }
        }
      }
      return ''
    }

    function clippersOf(owner: Element): Element[] {
      const boxes: Element[] = []
      for (let box: Element | null = owner; box && box !== document.body; box = box.parentElement) {
        const { overflowX, position } = getComputedStyle(box)
        if (overflowX !== 'visible') boxes.push(box)
        if (position === 'fixed') break
      }
      return boxes
    }

    /** Scrolls all containers of a text so that it is in the middle. */
    function scrollTo(range: Range, owner: Element) {
      for (const box of clippersOf(owner)) {
        const { overflowX, overflowY } = getComputedStyle(box)
        const [outer, inner] = [box.getBoundingClientRect(), range.getBoundingClientRect()]
        if (!scrolled.has(box)) scrolled.set(box, { left: box.scrollLeft, top: box.scrollTop })
        box.scrollBy({
          left: overflowX === 'auto' ? inner.x + inner.width / 2 - outer.x - outer.width / 2 : 0,
          top: overflowY === 'auto' ? inner.y + inner.height / 2 - outer.y - outer.height / 2 : 0,
          behavior: 'instant',
        })
      }
    }

    /** Returns whether an element is visible at a point. Many have a larger, invisible touch area. */
    function paints(element: Element, x: number, y: number): boolean {
      const isAt = (box: DOMRect) => x > box.left && x < box.right && y > box.top && y < box.bottom
      const { backgroundColor, backgroundImage } = getComputedStyle(element)
      const isFilled = backgroundColor !== 'rgba(0, 0, 0, 0)' || backgroundImage !== 'none'
      if (isFilled || element.matches('img, canvas, video')) return isAt(element.getBoundingClientRect())
      return [...element.childNodes].some((node) => {
        const words = document.createRange()
        words.selectNodeContents(node)
        return node instanceof Text && [...words.getClientRects()].some(isAt)
      })
    }
  })
}
