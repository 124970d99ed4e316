import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import ListRows from './ListRows.vue'

it('the way back to a long list keeps its place while the same rows are loaded again', async () => {
  const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(100)
  onTestFinished(() => height.mockRestore())
  const rows = Array.from({ length: 60 }, (_, id) => ({ id }))
  mount(ListRows, { props: { rows } }).unmount()
  const list = mount(ListRows, { props: { rows, top: 4000 } })
  expect(list.attributes('style')).toContain('padding-top: 2500px')
  await list.setProps({ rows: rows.map((row) => ({ ...row })) })
  expect(list.attributes('style')).toContain('padding-top: 2500px')
})
