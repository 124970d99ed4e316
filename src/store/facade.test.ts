import { expect, it } from 'vitest'
import facadeSource from './facade.ts?raw'

const files = import.meta.glob<string>('./modules/*.ts', { query: '?raw', import: 'default', eager: true })

it('facade.ts lists every module of the store, so that the type check of e2e/userActions.ts covers them all', () => {
  const names = Object.values(files).flatMap((code) => /export const (\w+) = defineStore/.exec(code)?.[1] ?? [])
  expect(names).toContain('useOrderStore')
  expect(names.filter((name) => !facadeSource.includes(`{ ${name} }`))).toEqual([])
})
