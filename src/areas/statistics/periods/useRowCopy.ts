import { onBeforeUnmount, onMounted } from 'vue'

/**
 * Lets marked rows (`.cells`) of a page go into a spreadsheet, with a column for each value. Browsers do so by themselves
 * only for tables.
 */
export function useRowCopy(page: () => Element | undefined): void {
  function copy(event: ClipboardEvent): void {
    const rows = markedRows(page())
    // What is marked within a row is copied as it is.
    if (rows.length < 2) return
    event.clipboardData?.setData('text/plain', rows.map(lineOf).join('\n'))
    event.preventDefault()
  }

  // Who marks the whole screen begins outside the page, in the tool bar.
  onMounted(() => document.addEventListener('copy', copy))
  onBeforeUnmount(() => document.removeEventListener('copy', copy))
}

function markedRows(page?: Element): Element[] {
  const marked = getSelection()
  if (!page || !marked?.rangeCount) return []
  // Three clicks on the last value of a row mark up to the next row, but nothing of it.
  const parts = marked.getRangeAt(0).cloneContents().querySelectorAll('.cells')
  const rows = [...page.querySelectorAll('.cells')].filter((row) => marked.containsNode(row, true))
  return rows.filter((_, at) => parts[at]?.textContent.trim())
}

function lineOf(row: Element): string {
  const cells = [...row.querySelectorAll('.names > *, .figures > *')]
  return cells.map(({ textContent }) => textContent.trim().replace(/\s+/g, ' ')).join('\t')
}
