import { onBeforeUnmount, onMounted } from 'vue'
import { notify } from '@/store/notify'
import { lastOf } from '@/util/values'

/**
 * Copies selected rows (`.cells`) in a format for spreadsheets, with a column for each value. Browsers do this only for
 * tables. If the last row is selected, also tells the user that there are more rows, which haven't loaded yet.
 */
export function useRowCopy(page: () => Element | undefined, hasMore: () => boolean): void {
  function copy(event: ClipboardEvent): void {
    const rows = getSelectedRows(page())
    // A selection within a single row is copied as it is.
    if (rows.length < 2) return
    event.clipboardData?.setData('text/plain', rows.map(toLine).join('\n'))
    event.preventDefault()
    if (hasMore() && lastOf(rows) === lastOf([...(page()?.querySelectorAll('.cells') ?? [])]))
      notify('后面的数据尚未加载，没有复制', 'warning')
  }

  // Listen on the document. After "select all", the selection begins in the toolbar above the page, so the copy event
  // does not reach the page.
  onMounted(() => document.addEventListener('copy', copy))
  onBeforeUnmount(() => document.removeEventListener('copy', copy))
}

function getSelectedRows(page?: Element): Element[] {
  const selection = getSelection()
  if (!page || !selection?.rangeCount) return []
  // A triple click on the last value of a row extends the selection to the next row, without any of its text.
  const selectedParts = selection.getRangeAt(0).cloneContents().querySelectorAll('.cells')
  const rows = [...page.querySelectorAll('.cells')].filter((row) => selection.containsNode(row, true))
  return rows.filter((_, index) => selectedParts[index]?.textContent.trim())
}

function toLine(row: Element): string {
  const cells = [...row.querySelectorAll('.names > *, .values > *')]
  return cells.map(({ textContent }) => textContent.trim().replace(/\s+/g, ' ')).join('\t')
}
