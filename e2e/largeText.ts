import type { Page } from '@playwright/test'

declare global {
  interface Window {
    setTextScale: (scale: number) => void
  }
}

/**
 * Enlarges the text of all pages opened later, as a phone's text zoom does. It multiplies font sizes in px and vw. This
 * includes the root element, so everything measured in rem grows, too.
 */
export async function enlargeText(page: Page, factor: number): Promise<void> {
  await page.addInitScript((initialScale) => {
    let textScale = initialScale
    const originalSizes = new Map<CSSRule, string>()
    const enlarge = (rules: CSSRuleList) => {
      for (const rule of rules) {
        if (rule instanceof CSSGroupingRule) enlarge(rule.cssRules)
        if (!(rule instanceof CSSStyleRule)) continue
        const originalSize = originalSizes.get(rule) ?? rule.style.fontSize
        if (!/px|vw/.test(originalSize)) continue
        originalSizes.set(rule, originalSize)
        rule.style.fontSize = originalSize.replace(/[\d.]+(?=px|vw)/g, (length) => String(Number(length) * textScale))
      }
    }
    // Each screen loads its own styles.
    const onLoad = ({ target }: Event) => {
      const { sheet } = target as HTMLLinkElement | HTMLStyleElement
      if (sheet) enlarge(sheet.cssRules)
    }
    document.addEventListener('load', onLoad, true)
    window.setTextScale = (scale) => {
      textScale = scale
      for (const sheet of document.styleSheets) enlarge(sheet.cssRules)
    }
  }, factor)
}

/** Changes the text size of the open page, which was opened after `enlargeText()`. */
export function setTextScale(page: Page, scale: number): Promise<void> {
  return page.evaluate((newScale) => window.setTextScale(newScale), scale)
}

/**
 * Lists texts that cannot be read even after scrolling: covered words and numbers, and numbers that are cut off. Also
 * lists fields that are too narrow to type in.
 */
export function findTextProblems(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const problems = new Set<string>()
    const originalPositions = new Map<Element, { left: number; top: number }>()
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      const parent = text.parentElement
      if (!parent?.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue
      // Skip SVGs and maps, which place their own labels, and elements without pointer events, which
      // `elementsFromPoint` misses.
      if (parent.closest('svg, .leaflet-container') || getComputedStyle(parent).pointerEvents === 'none') continue
      for (const { index, 0: word } of text.data.matchAll(/\d[\d.,:%-]*[^\d\s]?|[^\d\s]+/g)) {
        const range = document.createRange()
        range.setStart(text, index)
        range.setEnd(text, index + word.length)
        let problem = findProblem(range, parent)
        if (problem) {
          scrollToMiddle(range, parent)
          problem = findProblem(range, parent)
        }
        // Long names may be truncated, and text that is completely out of view belongs to another slide.
        if (problem && problem !== 'out of view' && (problem !== 'cut off' || /\d/.test(word)))
          problems.add(`"${word}" of "${parent.textContent.trim().slice(0, 20)}" is ${problem}`)
      }
    }
    for (const field of document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea')) {
      const { value, scrollWidth, clientWidth } = field
      if (!field.checkVisibility() || field.matches('[type=checkbox], [type=radio], [type=file]')) continue
      if (/\d/.test(value) && scrollWidth > clientWidth + 1) problems.add(`"${value}" is cut off in its field`)
      // Four digits need about this width.
      if (clientWidth < 2.5 * parseFloat(getComputedStyle(field).fontSize))
        problems.add(`the field "${field.ariaLabel ?? field.placeholder}" is too narrow`)
    }
    for (const [box, position] of originalPositions) box.scrollTo({ ...position, behavior: 'instant' })
    return [...problems]

    /** Returns why the text cannot be read, or an empty string. */
    function findProblem(range: Range, parent: Element): string {
      const boxes = getClippingBoxes(parent).map((box) => box.getBoundingClientRect())
      const left = Math.max(0, ...boxes.map((box) => box.left))
      const right = Math.min(innerWidth, ...boxes.map((box) => box.right))
      const top = Math.max(0, ...boxes.map((box) => box.top))
      const bottom = Math.min(innerHeight, ...boxes.map((box) => box.bottom))
      for (const line of range.getClientRects()) {
        const y = (line.top + line.bottom) / 2
        if (line.right <= left || line.left >= right || y <= top || y >= bottom) return 'out of view'
        if (line.left < left - 1 || line.right > right + 1) return 'cut off'
        const inset = Math.min(8, line.width / 2)
        for (const x of [line.left + inset, (line.left + line.right) / 2, line.right - inset]) {
          for (const hit of document.elementsFromPoint(x, y)) {
            // Messages and dialogs cover the page only for a while.
            if (hit.contains(parent) || parent.contains(hit) || hit.closest('.kro-snack-bar, .van-overlay, .van-popup'))
              break
            if (isVisibleAt(hit, x, y)) return `covered by ${hit.localName}.${hit.classList}`
          }
        }
      }
      return ''
    }

    /** Returns the element and its ancestors that hide or scroll overflowing content. */
    function getClippingBoxes(element: Element): Element[] {
      const boxes: Element[] = []
      for (let box: Element | null = element; box && box !== document.body; box = box.parentElement) {
        const { overflowX, position } = getComputedStyle(box)
        if (overflowX !== 'visible') boxes.push(box)
        if (position === 'fixed') break
      }
      return boxes
    }

    /** Scrolls all containers of a text so that it is in the middle. */
    function scrollToMiddle(range: Range, parent: Element) {
      for (const box of getClippingBoxes(parent)) {
        const { overflowX, overflowY } = getComputedStyle(box)
        const [outer, inner] = [box.getBoundingClientRect(), range.getBoundingClientRect()]
        if (!originalPositions.has(box)) originalPositions.set(box, { left: box.scrollLeft, top: box.scrollTop })
        box.scrollBy({
          left: overflowX === 'auto' ? inner.x + inner.width / 2 - outer.x - outer.width / 2 : 0,
          top: overflowY === 'auto' ? inner.y + inner.height / 2 - outer.y - outer.height / 2 : 0,
          behavior: 'instant',
        })
      }
    }

    /** Returns whether an element is visible at a point. Many have a larger, invisible touch area. */
    function isVisibleAt(element: Element, x: number, y: number): boolean {
      const containsPoint = (box: DOMRect) => x > box.left && x < box.right && y > box.top && y < box.bottom
      const { backgroundColor, backgroundImage } = getComputedStyle(element)
      const isFilled = backgroundColor !== 'rgba(0, 0, 0, 0)' || backgroundImage !== 'none'
      if (isFilled || element.matches('img, canvas, video')) return containsPoint(element.getBoundingClientRect())
      return [...element.childNodes].some((node) => {
        const range = document.createRange()
        range.selectNodeContents(node)
        return node instanceof Text && [...range.getClientRects()].some(containsPoint)
      })
    }
  })
}
