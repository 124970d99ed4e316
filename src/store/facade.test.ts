import { expect, it } from 'vitest'
import list from './facade.ts?raw'

const files = import.meta.glob<string>('./modules/*.ts', { query: '?raw', import: 'default', eager: true })

it('lists every module of the store, so that the type check requires end-to-end tests for all their requests', () => {
  const names = Object.values(files).flatMap((code) => /export const (\w+) = defineStore/.exec(code)?.[1] ?? [])
  expect(names).toContain('useOrderStore')
  expect(names.filter((name) => !list.includes(`{ ${name} }`))).toEqual([])
})
